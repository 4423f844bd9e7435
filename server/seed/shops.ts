import { right } from '@contract/rights'
import { ago } from '../clock'
import { addReceiverAddress } from '../records/account/receiver-address'
import { employees, membersOf } from '../records/organisation/employee'
import { joinBusiness } from '../records/organisation/employee-business'
import { business, organisations } from '../records/organisation/organisation'
import { grant } from '../records/organisation/permission'
import { applyForRefund } from '../records/trade/after-sales-changes'
import { mallCart, putInCart } from '../records/trade/mall/cart'
import { changeGoods, goods } from '../records/trade/goods/goods'
import { countSoldBy, openShop } from '../records/trade/shop'
import { show } from '../records/trade/goods/shop-window'
import { addSamples, plainSku } from './goods'
import { order, type Reached } from './orders'
import type { Organisations } from './organisations'
import { picture, type People } from './people'
import { shelves } from './shelves'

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

/** What the first page of each shop shows, by the beginnings of names. */
const windows: Record<
  keyof typeof shelves,
  { recommended: string[]; hot: string[]; carousel: [picture: string, leadsTo: string][] }
> = {
  青禾茶业: {
    recommended: ['明前西湖龙井', '正山小种', '宜兴紫砂壶', '骨瓷茶杯', '龙井茶礼'],
    hot: ['雨前龙井', '桂花乌龙', '老树滇红'],
    carousel: [
      ['goods-ad-1', '宜兴紫砂壶'],
      ['goods-ad-2', '正山小种'],
    ],
  },
  好家日用: {
    recommended: ['洋槐蜂蜜', '软包餐椅', '黄铜小夜灯', '龟背竹'],
    hot: ['赣南脐橙', '沃柑', '桌面收纳盒'],
    carousel: [],
  },
  彩虹文具: {
    recommended: ['商务双肩包', '头戴式蓝牙耳机', '皮面手账'],
    hot: ['线圈笔记本', '编织快充数据线', '纯棉圆领T恤'],
    carousel: [],
  },
}

/** Three shops with what they sell, which they also supply to their customers. */
export function openShops({ liAtTea }: Organisations) {
  const { orgCode: home } = organisations.find({ orgShortName: '好家日用' })!
  const [, ...staff] = membersOf(home)
  for (const employee of staff) {
    joinBusiness(employee, business.shop)
    grant(employees.get(employee.orgEmployeeNo)!, business.shop, [{ permissionId: right.shop.service }])
  }
  for (const [orgShortName, fields, servers] of [
    ['青禾茶业', { shopCode: '88000001', categoryId: 1, areaId: '330106' }, [liAtTea]],
    ['好家日用', { shopCode: '88000002', categoryId: 2, areaId: '330212' }, staff],
    ['彩虹文具', { shopCode: '88000003', categoryId: 3, areaId: '330212', shopName: '彩虹生活馆' }, []],
  ] as const) {
    const { orgCode } = organisations.find({ orgShortName })!
    const serviceStaff = servers.map(({ orgEmployeeNo }) => orgEmployeeNo)
    ago(400 * 24 * 3600, () => openShop(orgCode, { ...fields, serviceStaff }))
    const made = addSamples(orgCode, shelves[orgShortName])
    countSoldBy(
      orgCode,
      made.reduce((sum, { soldTotal }) => sum + soldTotal, 0),
    )
    const codeOf = (start: string) => made.find(({ goodsName }) => goodsName.startsWith(start))!.goodsCode
    const { recommended, hot, carousel } = windows[orgShortName]
    for (const start of recommended) show(orgCode, 'recommended', codeOf(start))
    for (const start of hot) show(orgCode, 'hot', codeOf(start))
    for (const [file, start] of carousel) show(orgCode, 'carousel', codeOf(start), picture(file))
  }
}

/** What somebody has in the cart, and orders in every state on both sides. */
export function seedShops(people: People) {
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

  for (const [skuCode, num] of pieces(inCart)) putInCart(mallCart(lin.userAccountNo), skuCode, num)
  for (const [buyer, bought, days, reached] of orders)
    order(people[buyer].userAccountNo, pieces(bought), days, reached)
  const shopOrderCode = order(he.userAccountNo, pieces({ 正山小种: 2 }), 2, 10)
  applyForRefund(he.userAccountNo, { shopOrderCode, applyReason: 0 })
  // One line of the cart is short now, and one is off the shelf.
  changeGoods(named('商务双肩包').goodsCode, { state: 0 })
}
