import type { CategorySpec } from '@contract/category'
import type { SkuForm } from '@contract/shop/publish'
import { $util } from '@rules/util'
import { refuse } from '@/components/form/useSend'

interface SpecValue {
  specValue: string
  /** The picture given to all kinds that have this value. */
  imgUrl: string
}

/** One of the things by which the kinds of some goods differ. */
export interface SalesSpec extends Pick<CategorySpec, 'specName' | 'selectValues'> {
  specValues: SpecValue[]
}

/** All kinds of some goods: one for each combination of the values. A spec without values takes no part. */
export interface Kinds {
  goodsSpecs: SalesSpec[]
  goodsSkus: SkuForm[]
}

const mostSpecs = 3
const mostValues = 10

export const withValues = (specs: readonly SalesSpec[]) => specs.filter(({ specValues }) => specValues.length)
const textsOf = ({ specValues }: SalesSpec) => specValues.map(({ specValue }) => specValue)

const combined = (values: string[][]) =>
  $util.calcDescartes(values).map((attrs): SkuForm => ({
    skuAttrs: [attrs].flat(),
    skuSellPrice: 0,
    skuMarketPrice: 0,
    stock: 0,
    minBuyNum: 1,
    imgUrl: '',
  }))

/** All kinds anew, without what was told of them before. */
const rebuilt = (goodsSpecs: SalesSpec[]): Kinds => ({
  goodsSpecs,
  goodsSkus: combined(withValues(goodsSpecs).map(textsOf)),
})

/** Whether each kind is known by its values in a row, as buyers' phones and orders know them. */
function distinct(kinds: Kinds) {
  const keys = new Set(kinds.goodsSkus.map(({ skuAttrs }) => String(skuAttrs)))
  if (keys.size < kinds.goodsSkus.length) throw refuse('不同规格的选项不能连成相同的文字')
  return kinds
}

const specWith = (specs: readonly SalesSpec[], name: string) =>
  specs.find(({ specName }) => specName === name) ?? raise('规格名称未找到!')
function raise(fault: string): never {
  throw refuse(fault)
}

export function addSpec({ goodsSpecs }: Kinds, specName: string): Kinds {
  if (goodsSpecs.length >= mostSpecs) throw refuse(`最多只能创建${mostSpecs}个`)
  if (goodsSpecs.some((spec) => spec.specName === specName)) throw refuse('此规格名称已经存在')
  return rebuilt([...goodsSpecs, { specName, specValues: [], selectValues: [] }])
}

export function renameSpec({ goodsSpecs, goodsSkus }: Kinds, before: string, specName: string): Kinds {
  if (goodsSpecs.some((spec) => spec.specName === specName)) throw refuse('规格属性名称已存在!')
  return { goodsSkus, goodsSpecs: replaced(goodsSpecs, before, (spec) => ({ ...spec, specName })) }
}

export const removeSpec = ({ goodsSpecs }: Kinds, name: string) =>
  rebuilt(goodsSpecs.filter(({ specName }) => specName !== name))

const replaced = (specs: readonly SalesSpec[], name: string, change: (spec: SalesSpec) => SalesSpec) =>
  specs.map((spec) => (spec.specName === name ? change(spec) : spec))

/** The first value of a spec makes all kinds anew; a further one adds its own at the end. */
export function addValue({ goodsSpecs, goodsSkus }: Kinds, specName: string, specValue: string): Kinds {
  const texts = textsOf(specWith(goodsSpecs, specName))
  if (texts.length >= mostValues) throw refuse(`规格值最多创建${mostValues}个`)
  if (texts.includes(specValue)) throw refuse('选项名称已存在!')
  const longer = replaced(goodsSpecs, specName, (spec) => ({
    ...spec,
    specValues: [...spec.specValues, { specValue, imgUrl: '' }],
  }))
  if (!texts.length) return distinct(rebuilt(longer))
  const lists = withValues(longer).map((spec) => (spec.specName === specName ? [specValue] : textsOf(spec)))
  return distinct({ goodsSpecs: longer, goodsSkus: [...goodsSkus, ...combined(lists)] })
}

/** Where the values of a spec stand in each kind. */
const placeOf = (specs: readonly SalesSpec[], name: string) =>
  withValues(specs).findIndex(({ specName }) => specName === name)

export function renameValue(
  { goodsSpecs, goodsSkus }: Kinds,
  name: string,
  before: string,
  specValue: string,
) {
  if (textsOf(specWith(goodsSpecs, name)).includes(specValue)) throw refuse('选项名称已存在!')
  const place = placeOf(goodsSpecs, name)
  return distinct({
    goodsSpecs: replaced(goodsSpecs, name, (spec) => ({
      ...spec,
      specValues: spec.specValues.map((one) => (one.specValue === before ? { ...one, specValue } : one)),
    })),
    goodsSkus: goodsSkus.map((sku) =>
      sku.skuAttrs[place] === before ? { ...sku, skuAttrs: sku.skuAttrs.with(place, specValue) } : sku,
    ),
  })
}

export function removeValue({ goodsSpecs, goodsSkus }: Kinds, name: string, specValue: string): Kinds {
  const place = placeOf(goodsSpecs, name)
  const shorter = replaced(goodsSpecs, name, (spec) => ({
    ...spec,
    specValues: spec.specValues.filter((one) => one.specValue !== specValue),
  }))
  if (!specWith(shorter, name).specValues.length) return rebuilt(shorter)
  return { goodsSpecs: shorter, goodsSkus: goodsSkus.filter(({ skuAttrs }) => skuAttrs[place] !== specValue) }
}

/** Moves a value up or down, and puts all kinds into the order of their values. */
export function moveValue({ goodsSpecs, goodsSkus }: Kinds, name: string, from: number, by: 1 | -1): Kinds {
  const moved = replaced(goodsSpecs, name, (spec) => {
    const { specValues } = spec
    const [value, neighbour] = [specValues[from], specValues[from + by]]
    if (!value || !neighbour) return spec
    return { ...spec, specValues: specValues.with(from, neighbour).with(from + by, value) }
  })
  const ranks = withValues(moved).map((spec) => new Map(textsOf(spec).map((text, rank) => [text, rank])))
  const rankOf = ({ skuAttrs }: SkuForm) =>
    skuAttrs.reduce((rank, attr, place) => rank * mostValues + ranks[place]!.get(attr)!, 0)
  return { goodsSpecs: moved, goodsSkus: goodsSkus.toSorted((one, other) => rankOf(one) - rankOf(other)) }
}

export type SkuNumbers = Pick<SkuForm, 'skuSellPrice' | 'skuMarketPrice' | 'stock' | 'minBuyNum'>

/** Changes every kind that has these values, by the names of their specs. */
export function withAll(
  { goodsSpecs, goodsSkus }: Kinds,
  values: Record<string, string>,
  fields: Partial<SkuForm>,
) {
  const wanted = Object.entries(values).map(([name, value]) => [placeOf(goodsSpecs, name), value] as const)
  return goodsSkus.map((sku) =>
    wanted.every(([place, value]) => sku.skuAttrs[place] === value) ? { ...sku, ...fields } : sku,
  )
}

/** Changes the kind with these values. */
export const withChangedSku = (skus: readonly SkuForm[], key: string, fields: Partial<SkuForm>) =>
  skus.map((sku) => (String(sku.skuAttrs) === key ? { ...sku, ...fields } : sku))

/** The first spec is the one by which kinds are shown in groups, each with a picture for all in it. */
export function withGroupPicture(kinds: Kinds, specValue: string, imgUrl: string): Kinds {
  const { specName } = withValues(kinds.goodsSpecs)[0]!
  return {
    goodsSkus: withAll(kinds, { [specName]: specValue }, { imgUrl }),
    goodsSpecs: replaced(kinds.goodsSpecs, specName, (spec) => ({
      ...spec,
      specValues: spec.specValues.map((one) => (one.specValue === specValue ? { ...one, imgUrl } : one)),
    })),
  }
}
