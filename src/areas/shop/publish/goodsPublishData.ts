import type { CategoryAttr, GoodsCategory } from '@contract/category'
import type { AftersalesService, FreightTemplate } from '@contract/goods'
import type { UploadImageItem } from '@contract/pictures'
import type { GoodsForm } from '@contract/shop/publish'
import { same } from '@rules/addresses'
import { pick } from '@rules/pick'
import { computed, onBeforeUnmount, shallowRef } from 'vue'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { dropKeptChoices, isWhole, keepChosen } from '@/platform/files'
import { storage } from '@/platform/storage'
import { read } from '@/shell/http'
import type { Kinds } from './specs'

/** What is asked about the goods of a category, with the answer. A region is known by its id as well. */
export interface FilledAttr extends CategoryAttr {
  inputJson: string
  areaId?: string
}

/** What is sent as it was filled in, before anybody has. */
export const plainFields = {
  orgCode: '',
  /** Empty for an organisation without a shop, whose goods are for those whom it supplies. */
  shopCode: '',
  categoryId: 0,
  goodsName: '',
  goodsIntro: '',
  goodsDesc: '',
  brandId: '',
  brandName: '',
  stockReduce: 1,
  state: 1,
} satisfies Partial<GoodsForm>

/** Goods that are being published, from the choice of their category on. */
export interface PublishForm extends Kinds, Required<Pick<GoodsForm, keyof typeof plainFields>> {
  /** Absent until all that it asks for is here. */
  category?: GoodsCategory
  goodsDynamicAttr: FilledAttr[]
  /** The category has not given the specs. */
  allowSpec: boolean
  /** Of the shop's own categories. */
  goodsSortId: number | ''
  goodsSortName: string
  /** The base information has been confirmed. */
  hasWrite: boolean
  goodsCarouselImages: UploadImageItem[]
  goodsDetailImages: UploadImageItem[]
  goodsPostage?: FreightTemplate
  goodsService: AftersalesService[]
  /** Changed on a page that has not confirmed it yet. */
  unsaved: Partial<Pick<PublishForm, 'goodsCarouselImages' | 'goodsDetailImages' | 'goodsDesc'>>
}

const blank: PublishForm = {
  ...plainFields,
  goodsDynamicAttr: [],
  allowSpec: true,
  goodsSpecs: [],
  goodsSkus: [],
  goodsSortId: '',
  goodsSortName: '',
  hasWrite: false,
  goodsCarouselImages: [],
  goodsDetailImages: [],
  goodsService: [],
  unsaved: {},
}

/** It outlives the app, and goes when its person signs out. */
const key = 'goodsPublishData'
const kept = () => ({ ...blank, ...(storage.get<PublishForm>(key) || {}) })

/** The form that all pages of the wizard fill in. */
export const form = shallowRef(kept())

export function fill(fields: Partial<PublishForm>) {
  form.value = { ...form.value, ...fields }
  storage.set(key, form.value)
}

/** One field of it, for `v-model`. */
export const field = <Name extends keyof PublishForm>(name: Name) =>
  computed({ get: () => form.value[name], set: (value) => fill({ [name]: value }) })

/** Begins anew, for goods of another category. */
export function initGoodsPublish(start: Pick<PublishForm, 'orgCode' | 'shopCode' | 'categoryId'>) {
  form.value = blank
  fill(start)
  void dropKeptChoices()
}

/** Goods of another category are asked for other things: what belonged to the former one goes, all else stays. */
export const changeCategory = (categoryId: number) =>
  fill({
    ...pick(blank, 'category', 'goodsDynamicAttr', 'brandId', 'brandName', 'hasWrite'),
    ...pick(blank, 'allowSpec', 'goodsSpecs', 'goodsSkus'),
    categoryId,
  })

/** The form as the phone has it, which is empty once the goods are published. */
export const reread = () => (form.value = kept())

/** The goods are published: nobody goes on with their form, unless it was filled in further meanwhile. */
export function forget(sent: PublishForm) {
  if (JSON.stringify(form.value) !== JSON.stringify(sent)) return
  storage.remove(key)
  void dropKeptChoices()
}

/** Takes up what was being published, also before the app was closed, and gives the organisation; nothing where there is nothing. */
export function resume() {
  reread()
  const { orgCode, goodsName, goodsIntro, goodsDesc, goodsSkus, goodsCarouselImages, unsaved } = form.value
  const filled = [goodsName, goodsIntro, goodsDesc, goodsSkus.length, goodsCarouselImages.length]
  return [...filled, Object.keys(unsaved).length].some(Boolean) ? orgCode : ''
}

/** Has all that the category asks for, once. */
export async function loadCategory() {
  const { categoryId, category } = form.value
  if (category) return category
  const [loaded, attrs] = await Promise.all([
    read('category/getCategory', { categoryId }),
    read('category/getCategoryAttr', { categoryId }),
  ])
  const specs = loaded.categorySpec ? await read('category/spec/getCategorySpec', { categoryId }) : []
  // Another one may have been chosen meanwhile.
  if (same(form.value.categoryId, categoryId))
    fill({
      category: loaded,
      goodsDynamicAttr: attrs.map((attr) => ({ ...attr, inputJson: attr.defaultValue })),
      goodsSpecs: specs,
      allowSpec: !specs.length,
    })
  return loaded
}

/** Pictures stay on the phone as long as the form that holds them. */
export function keepPictures(pictures: { path: string }[]) {
  for (const { path } of pictures)
    keepChosen(path).catch((error) => console.warn('the phone cannot keep a picture', error))
}

/** Takes out pictures that the phone has lost, as one without room for them does; tells whether there were any. */
export async function dropLost() {
  const { goodsCarouselImages, goodsDetailImages, goodsSkus } = form.value
  const paths = [...goodsCarouselImages, ...goodsDetailImages].map(({ path }) => path)
  const all = new Set([...paths, ...goodsSkus.map(({ imgUrl }) => imgUrl)].filter(Boolean))
  const lost = new Set<string>()
  for (const path of all) if (!(await isWhole(path))) lost.add(path)
  const isThere = ({ path }: UploadImageItem) => !lost.has(path)
  if (lost.size)
    fill({
      goodsCarouselImages: goodsCarouselImages.filter(isThere),
      goodsDetailImages: goodsDetailImages.filter(isThere),
      goodsSkus: goodsSkus.map((sku) => (lost.has(sku.imgUrl) ? { ...sku, imgUrl: '' } : sku)),
    })
  return lost.size > 0
}

/** For a page whose changes count once they are confirmed: Back drops them after a question, a reload or a call does not. */
export function useUnsaved(lost?: string) {
  useLeaveQuestion(() => Object.keys(form.value.unsaved).length > 0, lost)
  // Of somebody who was signed out meanwhile, nothing comes back to the phone.
  onBeforeUnmount(() => storage.get(key) && fill({ unsaved: {} }))
  return {
    shown: computed(() => ({ ...form.value, ...form.value.unsaved })),
    change(fields: PublishForm['unsaved']) {
      fill({ unsaved: { ...form.value.unsaved, ...fields } })
      keepPictures([...(fields.goodsCarouselImages ?? []), ...(fields.goodsDetailImages ?? [])])
    },
    confirm: (fields: Partial<PublishForm> = {}) => fill({ ...form.value.unsaved, ...fields, unsaved: {} }),
  }
}
