import type { AttrForm, GoodsForm } from '@contract/shop/publish'
import { keysOf, pick } from '@rules/pick'
import { firstFailure } from '@rules/validate'
import { change } from '@/shell/http'
import { plainFields, type PublishForm } from './goodsPublishData'

/** What is missing first, as far as the phone can tell. */
export const faultOf = (form: PublishForm) =>
  firstFailure([
    [form.orgCode, '店铺标识错误'],
    [form.categoryId, '请选择类目'],
    [form.hasWrite, '商品基础信息填写不完整请确认'],
    [form.goodsSkus.length, '请填写商品销售信息'],
    [isPriced(form), '商品销售信息价格等填写不完整'],
    [form.goodsCarouselImages.length, '请上传至少一张轮播图'],
    [!form.shopCode || form.goodsPostage, '请选择运费模板'],
  ])

/** Each kind has got its prices. */
export const isPriced = ({ goodsSkus }: Pick<PublishForm, 'goodsSkus'>) =>
  goodsSkus.every(({ skuSellPrice, skuMarketPrice }) => Number(skuSellPrice) && Number(skuMarketPrice))

const filesIn = (start: string, pictures: { path: string }[]) =>
  pictures.map(({ path }, place) => ({ name: `${start}_${place}`, uri: path }))
const namesOf = (files: { name: string }[]) => files.map(({ name }) => name)

/** The form as it is sent, and its pictures by the fields that hold them. */
function formToSend(form: PublishForm) {
  const { goodsSkus, goodsSpecs, goodsDynamicAttr } = form
  const carousels = filesIn('carourse', form.goodsCarouselImages)
  const details = filesIn('detail', form.goodsDetailImages)
  // A picture that several kinds share is sent once.
  const firstWith = new Map(goodsSkus.map(({ imgUrl }, place) => [imgUrl, place] as const).reverse())
  const skus = goodsSkus.flatMap(({ imgUrl }, place) =>
    imgUrl && firstWith.get(imgUrl) === place ? { name: `sku_${place}`, uri: imgUrl } : [],
  )
  const ask: Required<GoodsForm> = {
    ...pick(form, ...keysOf(plainFields)),
    postageTemplateId: form.goodsPostage?.postageTemplateId ?? '',
    shopGoodsSortId: form.goodsSortId,
    goodsDynamicAttr: JSON.stringify(
      goodsDynamicAttr.map(({ dynamicAttrId, attrName, inputJson, areaId }): AttrForm => ({
        dynamicAttrId,
        attrName,
        inputJson: areaId ? { areaId, areaMergerName: inputJson } : inputJson,
      })),
    ),
    goodsSpecs: JSON.stringify(goodsSpecs.map(({ specName, specValues }) => ({ specName, specValues }))),
    goodsSkus: JSON.stringify(goodsSkus),
    goodsService: form.goodsService.map(({ shopServiceId }) => shopServiceId).join(),
    goodsCarouselImgFiles: namesOf(carousels),
    goodsDetailImgFiles: namesOf(details),
    goodsSkuImgFiles: namesOf(skus),
  }
  return { ask, files: [...carousels, ...details, ...skus] }
}

/** Publishes the goods with all their pictures in one request. */
export function submitGoods(form: PublishForm, onProgress: (part: number) => void) {
  const { ask, files } = formToSend(form)
  return change('shop/mgr/shop/goods/saveGoods', ask, { files, onProgress })
}
