import type { GoodsAttr, SalesSpec } from '@contract/goods'
import type { AttrForm, GoodsBase, GoodsForm, SkuForm, SpecForm } from '@contract/shop/publish'
import { $util } from '@rules/util'
import { $validate } from '@rules/validate'
import type { UploadedFile } from '../../../call'
import { keepPicture } from '../../../files'
import { typedMoney } from '../../../money'
import { refuse } from '../../../refuse'
import { checkedText, lengthOf, listIn, requiredText } from '../../../texts'
import { attrsOf, categoryWith, regulatedBy } from '../../common/category'
import { organisations } from '../../organisation/organisation'
import { checkedFreight } from './freight'
import { onSale, publish, specOf, tellGoods, type NewSku } from './goods'
import { checkedServices } from './shop-service'
import { checkedSort } from './shop-sort'

/** Refuses a category in which goods cannot be sold, or not by this organisation. */
export function checkCategory(orgCode: string, categoryId: number) {
  if (categoryWith(categoryId)?.nlevel !== 4) throw refuse('请选择类目')
  const above = regulatedBy(categoryId)
  if (above && !organisations.get(orgCode)!.qualifications.includes(above))
    throw refuse(`销售${above}需要经营资质，目前还不能在线认证，请选择其他类目`, 2)
}

/** What was filled in about goods; refuses a form that lacks what its category requires. */
function readAttrs(categoryId: number, json: string): GoodsAttr[] {
  const filled = listIn<AttrForm>(json)
  return attrsOf(categoryId).flatMap(({ dynamicAttrId, attrName, attrType, dataTip, ...rules }) => {
    const given = filled.find((one) => one.dynamicAttrId === dynamicAttrId)?.inputJson ?? ''
    const value =
      typeof given === 'string'
        ? given
        : given.areaId && String(given.areaMergerName ?? '').replaceAll('->', ' ')
    const typed = checkedText(String(value || ''), attrName, 100)
    if (!typed && rules.forceInput) throw refuse(`${attrType < 3 ? '请填写' : '请选择'}${attrName}`)
    if (!typed) return []
    const isNumber = rules.textDataType === 2
    if (isNumber && !$validate.checkIntAndFloat(typed)) throw refuse(`${attrName}须为数字`)
    return { attrName, attrValue: isNumber ? typed + dataTip : typed }
  })
}

/** Names and values stay as they were typed: the kinds are known by them. */
function specText(text: unknown) {
  if (typeof text !== 'string' || !text || lengthOf(text) > 50) throw refuse('规格名称和选项须为1至50个字')
  return text
}

function readSpecs(json: string): SalesSpec[] {
  const given = listIn<SpecForm>(json).map(({ specName, specValues }) => ({
    name: specText(specName),
    values: (Array.isArray(specValues) ? specValues : []).map((value) => specText(value?.specValue)),
  }))
  const used = given.filter(({ values }) => values.length)
  const isDoubled = (texts: string[]) => new Set(texts).size < texts.length
  if (
    !used.length ||
    given.length > 3 ||
    isDoubled(given.map(({ name }) => name)) ||
    used.some(({ values }) => values.length > 10 || isDoubled(values))
  )
    throw refuse('商品规格有误，请重新设置')
  return used.map(({ name, values }) => specOf(name, values))
}

/** A whole number that a person has typed. */
export function typedCount(text: string | number | undefined, least: 0 | 1, fault: string) {
  if (!$validate.checkNumberZero(text) || Number(text) < least || Number(text) > 999_999) throw refuse(fault)
  return Number(text)
}

/** The kinds of some goods: exactly one for each combination of the values. */
function readSkus(specs: readonly SalesSpec[], json: string, pictureAt: (place: number) => string) {
  const given = listIn<SkuForm>(json)
  const placeOf = new Map(given.map(({ skuAttrs }, place) => [JSON.stringify(skuAttrs), place]))
  const values = specs.map(({ specValues }) => specValues.map(({ specValue }) => specValue))
  const combined = $util.calcDescartes(values).map((one) => [one].flat())
  if (given.length !== combined.length) throw refuse('商品规格有误，请重新设置')
  if (new Set(combined.map(String)).size < combined.length) throw refuse('不同规格的选项不能连成相同的文字')
  // A picture that several kinds share is sent with one of them.
  const pictures = new Map<unknown, string>()
  for (const [place, { imgUrl }] of given.entries())
    if (pictureAt(place)) pictures.set(imgUrl, pictureAt(place))
  return combined.map((skuAttrs): NewSku => {
    const place = placeOf.get(JSON.stringify(skuAttrs))
    if (place === undefined) throw refuse('商品规格有误，请重新设置')
    const { skuSellPrice, skuMarketPrice, stock, minBuyNum, imgUrl } = given[place]!
    return {
      skuAttrs,
      sellPrice: typedMoney(String(skuSellPrice), true),
      marketPrice: typedMoney(String(skuMarketPrice), true),
      stockNum: typedCount(stock, 0, '库存请输入正整数'),
      minBuyNum: typedCount(minBuyNum, 1, '起售量必须大于0的数字'),
      skuImgUrl: pictureAt(place) || ((imgUrl && pictures.get(imgUrl)) ?? ''),
    }
  })
}

/** What was filled in when the goods are published, or changed. */
export const checkedBase = (orgCode: string, form: GoodsBase) => ({
  goodsName: requiredText(form.goodsName, '商品名称', 50),
  shopGoodsSortId: checkedSort(orgCode, form.shopGoodsSortId),
  serviceIds: checkedServices(orgCode, form.goodsService),
})

/** Puts goods on sale as the wizard has sent them. */
export function publishForm(orgCode: string, form: GoodsForm, files: readonly UploadedFile[]) {
  const { categoryId, stockReduce } = form
  checkCategory(orgCode, categoryId)
  const kept = new Map<string, string>()
  function picture(field: string) {
    const known = kept.get(field) ?? keepPicture(files, field)
    kept.set(field, known)
    return known
  }
  const fields = {
    orgCode,
    categoryId,
    stockReduce,
    ...onSale(form.shopCode, form.state),
    ...checkedBase(orgCode, form),
    goodsIntro: checkedText(form.goodsIntro, '商品简介', 200),
    goodsDesc: checkedText(form.goodsDesc, '商品描述', 5000),
    brandName: checkedText(form.brandName, '品牌', 50),
    // What is only supplied is sent as its seller and buyer agree.
    postageTemplateId: form.shopCode && checkedFreight(orgCode, form.postageTemplateId),
    attrs: readAttrs(categoryId, form.goodsDynamicAttr),
    stockGoodsSpecList: readSpecs(form.goodsSpecs),
  }
  if (!form.goodsCarouselImgFiles.length) throw refuse('请上传至少一张轮播图')
  if (form.goodsCarouselImgFiles.length > 10) throw refuse('轮播图最多10张')
  if (form.goodsDetailImgFiles.length > 20) throw refuse('商品描述图片最多20张')
  const kinds = readSkus(fields.stockGoodsSpecList, form.goodsSkus, (place) => {
    const field = `sku_${place}`
    return form.goodsSkuImgFiles.includes(field) ? picture(field) : ''
  })
  const carousels = form.goodsCarouselImgFiles.map(picture)
  const details = form.goodsDetailImgFiles.map(picture)
  const published = publish({ ...fields, carousels, details, mainImgUrl: carousels[0]! }, kinds)
  tellGoods(published)
  return published
}
