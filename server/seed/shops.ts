import { costOf } from '@rules/money'
import { addReceiverAddress } from '../records/account/receiver-address'
import { employees, membersOf } from '../records/organisation/employee'
import { joinBusiness } from '../records/organisation/employee-business'
import { business, organisations } from '../records/organisation/organisation'
import { grant } from '../records/organisation/permission'
import { applyForRefund } from '../records/trade/after-sales'
import { mallCart, putInCart } from '../records/trade/cart'
import { changeGoods, goods, skus, type Goods } from '../records/trade/goods'
import { openShop } from '../records/trade/shop'
import { order, type Reached } from './orders'
import type { Organisations } from './organisations'
import { picture, type People } from './people'
import { addGoods, categoryNamed, publishKinds, type Offer } from './supply'

/** Goods on the shelf of a shop. */
export const sell = (orgCode: string, goods: readonly Offer[]) => addGoods(orgCode, goods, {})

/** The code by which goods are bought as they are. */
export const plainSku = ({ goodsCode }: Readonly<Goods>) => skus.find({ goodsCode })!.goodsSkuCode

/** So many of each of these goods, by the beginnings of their names. */
type Bought = Record<string, number>

const inCart: Bought = { 明前西湖龙井: 2, 宜兴紫砂壶: 17, 洋槐蜂蜜: 1, 商务双肩包: 1 }

/** Who has bought what from one shop, how many days ago, and how far the order is. The oldest is first. */
const orders: [buyer: 'lin' | 'zhou' | 'he' | 'zheng', Bought, days: number, Reached][] = [
  ['lin', { 洋槐蜂蜜: 2 }, 12, 50],
  ['zheng', { 雨前龙井: 6 }, 9, 50],
  ['lin', { 北欧布艺餐椅: 4 }, 3, 30],
  ['he', { 滇红金芽: 1 }, 3, 30],
  ['lin', { 赣南脐橙: 2, 桌面绿植: 1 }, 1, 10],
  ['zhou', { 明前西湖龙井: 1, 骨瓷茶杯: 2, 桂花乌龙: 3 }, 1, 10],
  ['lin', { 线圈笔记本: 20 }, 0, 0],
  ['zhou', { 宜兴紫砂壶: 2 }, 0, 0],
]

/** Two shops, what somebody has in the cart, and orders in every state on both sides. */
export function seedShops(people: People, { tea, liAtTea }: Organisations) {
  const home = organisations.find({ orgShortName: '好家日用' })!
  const [, ...staff] = membersOf(home.orgCode)
  for (const employee of staff) {
    joinBusiness(employee, business.shop)
    grant(employees.get(employee.orgEmployeeNo)!, business.shop, [{ permissionId: 122 }])
  }
  for (const [orgCode, shopCode, serviceStaff] of [
    [tea.orgCode, '88000001', [liAtTea]],
    [home.orgCode, '88000002', staff],
  ] as const)
    openShop(orgCode, { shopCode, serviceStaff: serviceStaff.map(({ orgEmployeeNo }) => orgEmployeeNo) })

  // What they supply stands in their shops as well.
  for (const { orgCode } of [home, tea])
    for (const { goodsCode } of goods.filter({ orgCode })) changeGoods(goodsCode, { state: 1 })
  sell(home.orgCode, [['家用工具三件套 锤子螺丝刀扳手', '手动工具', 'goods-16', 69, 69, 130]])
  const mixed = { goodsName: '龙井茶 自选等级与净含量', mainImgUrl: picture('goods-01') }
  publishKinds(
    { ...mixed, orgCode: tea.orgCode, categoryId: categoryNamed('绿茶') },
    { 等级: ['特级', '一级', '雨前'], 净含量: ['50克', '125克', '250克'] },
    ([grade, weight]) => ({
      sellPrice: costOf({ 特级: 1.6, 一级: 1.1, 雨前: 0.5 }[grade!], Number.parseInt(weight!)),
      stockNum: grade === '特级' && weight === '250克' ? 0 : 80,
      minBuyNum: weight === '50克' ? 2 : 1,
    }),
  )
  const named = (start: string) =>
    goods.filter({ state: 1 }).find(({ goodsName }) => goodsName.startsWith(start))!
  const pieces = (bought: Bought) =>
    Object.entries(bought).map(([name, num]): [string, number] => [plainSku(named(name)), num])
  // Pieces of these are kept only once they are paid.
  changeGoods(named('骨瓷茶杯').goodsCode, { stockReduce: 2 })

  const { lin, zhou, he, zheng } = people
  for (const [{ userAccountNo, phone: mobilePhone }, truename, address] of [
    [lin, '林晓梅', '龙井路88号'],
    [zhou, '周一鸣', '保俶路88号3幢1202室'],
    [he, '何佳怡', '梅灵南路12号'],
    [zheng, '郑国强', '满觉陇路6号'],
  ] as const)
    addReceiverAddress(userAccountNo, { truename, mobilePhone, areaId: '330106008', address })

  for (const [skuCode, num] of pieces(inCart)) putInCart(mallCart(lin.userAccountNo), skuCode, num, false)
  for (const [buyer, bought, days, reached] of orders)
    order(people[buyer].userAccountNo, pieces(bought), days, reached)
  const shopOrderCode = order(he.userAccountNo, pieces({ 正山小种: 2 }), 2, 10)
  applyForRefund(he.userAccountNo, { shopOrderCode, applyReason: 0 })
  // One line of the cart is short now, and one can be bought no more.
  changeGoods(named('商务双肩包').goodsCode, { state: 0 })
}
