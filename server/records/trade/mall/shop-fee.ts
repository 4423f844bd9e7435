import type { OrgPayOrder, ShopApplication } from '@contract/organisation'
import { sumOf } from '@rules/money'
import { pick } from '@rules/pick'
import { atFirstStart, collection } from '../../../database'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'
import { checkedText, requiredText } from '../../../texts'
import { categoriesBelow } from '../../common/category'
import { regionNames } from '../../common/region'
import type { Unwanted } from '../money/payment-news'
import { openShop, shops } from '../shop'

/** One of the fees for which an organisation gets its shop. */
interface ShopFee extends OrgPayOrder {
  orgPayOrderCode: string
  orgCode: string
  paid: boolean
  /** What the shop is to be like. */
  application: ShopApplication
}

const shopFees = collection<ShopFee>('shopFee', 'orgPayOrderCode')

const service = '开店服务费'
const prices: OrgPayOrder[] = [
  { payTitle: service, marketMoney: 1200, money: 600 },
  { payTitle: '店铺保证金', marketMoney: 1000, money: 1000 },
]

// It was called a yearly one, though no shop ever ends for want of another. Who has paid it so need not pay again.
atFirstStart('fees of shops without an end', () => {
  for (const { orgPayOrderCode } of shopFees.filter({ payTitle: '店铺年费' }))
    shopFees.change(orgPayOrderCode, { payTitle: service })
})

function checked(form: ShopApplication): ShopApplication {
  const { categoryId, areaId } = form
  if (!categoriesBelow(0).some((category) => category.categoryId === categoryId))
    throw refuse('请选择主营类目')
  if (regionNames(areaId)?.length !== 3) throw refuse('请选择所在地区')
  const inviteCode = form.inviteCode.trim()
  if (inviteCode && !shops.get(inviteCode)) throw refuse('邀请码不存在，请核对后重新填写，没有可不填')
  return {
    inviteCode,
    shopName: requiredText(form.shopName, '店铺名称', 15),
    shopIntro: checkedText(form.shopIntro, '店铺简介', 200),
    categoryId,
    areaId,
    address: requiredText(form.address, '店铺地址', 100),
  }
}

/** Applies for a shop, in place of an application that was not paid yet. Gives the fees that are still to be paid. */
export function applyForShop(orgCode: string, form: ShopApplication) {
  if (shops.find({ orgCode })) throw refuse('店铺已开通，请点击首页的“店铺”管理', 2)
  const application = checked(form)
  for (const { orgPayOrderCode } of shopFees.filter({ orgCode, paid: false }))
    shopFees.remove(orgPayOrderCode)
  const paid = shopFees.filter({ orgCode, paid: true }).map(({ payTitle }) => payTitle)
  return prices
    .filter(({ payTitle }) => !paid.includes(payTitle))
    .map((price) => shopFees.add({ orgPayOrderCode: newNo(), orgCode, paid: false, application, ...price }))
}

/** Fees that an organisation has to pay, by their codes; refuses those of others, and what was replaced. */
export const feesOf = (orgCode: string, codes: string[]) =>
  codes.map((code) => {
    const fee = shopFees.get(code)
    if (fee?.orgCode !== orgCode) throw refuse('费用订单不存在，请重新申请')
    return fee
  })

export function feeInfoOf(orgCode: string, codes: string[]) {
  const fees = feesOf(orgCode, codes)
  return {
    orderNum: fees.length,
    payMoney: sumOf(...fees.map(({ money }) => money)),
    over: fees.some(({ paid }) => paid) ? '费用已支付' : undefined,
    orgPayOrderList: fees.map((fee) => pick(fee, 'payTitle', 'marketMoney', 'money')),
  }
}

/** Money has come for a fee, which takes it or says why not. With the last one the shop opens. */
export function payFee(orgPayOrderCode: string): Unwanted | undefined {
  const fee = shopFees.get(orgPayOrderCode)
  if (!fee) return 'appliedAnew'
  if (fee.paid) return 'paid'
  shopFees.change(orgPayOrderCode, { paid: true })
  const { orgCode, application } = fee
  if (!shopFees.find({ orgCode, paid: false })) {
    const { inviteCode: invitedBy, ...shop } = application
    openShop(orgCode, { ...shop, invitedBy })
  }
}
