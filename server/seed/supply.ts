import { $util } from '@rules/util'
import { allCategories } from '../records/common/category'
import { changeService, serve, serviceBetween, services, type Service } from '../records/contacts/customer'
import { addGroup, regroup } from '../records/contacts/group'
import { asEmployee, identityOf, personal } from '../records/identity/identity'
import { membersOf } from '../records/organisation/employee'
import { organisations } from '../records/organisation/organisation'
import { publish, specList, type Goods } from '../records/trade/goods'
import { supplySorts } from '../records/trade/supply'
import { managerOf } from './business'
import type { Organisations } from './organisations'
import { picture, type People } from './people'

/** Goods as organisations offer them: what the cheapest and the dearest kind cost, and how many pieces there are. */
export type Offer = [
  name: string,
  category: string,
  drawing: string,
  minSellPrice: number,
  maxSellPrice: number,
  saleTotal: number,
]

export const teas: Offer[] = [
  ['明前西湖龙井 特级 250克', '绿茶', 'goods-01', 398, 680, 120],
  ['雨前龙井 口粮茶 500克', '绿茶', 'goods-01', 128, 128, 460],
  ['正山小种 礼盒装 300克', '红茶', 'goods-13', 158.5, 298, 85],
  ['滇红金芽 罐装 150克', '红茶', 'goods-13', 88, 88, 240],
  ['福鼎白毫银针 2023年春茶 100克', '白茶', 'goods-14', 328, 328, 0],
  ['桂花乌龙 独立小袋 30包', '乌龙茶', 'goods-01', 45.9, 45.9, 1200],
  ['骨瓷茶杯配碟 200毫升', '茶杯', 'goods-02', 36.8, 59, 600],
  ['宜兴紫砂壶 西施壶 180毫升', '茶壶', 'goods-15', 460, 1280, 18],
]

export const household: Offer[] = [
  ['洋槐蜂蜜 500克 玻璃瓶装', '蜂蜜', 'goods-11', 32.5, 32.5, 900],
  ['赣南脐橙 整箱5斤 商超级', '柑橘', 'goods-05', 26.9, 42, 300],
  ['北欧布艺餐椅 实木腿', '椅凳', 'goods-03', 219, 259, 64],
  ['卧室调光台灯 黄铜底座', '台灯', 'goods-04', 168, 168, 0],
  ['桌面绿植 陶盆虎皮兰', '绿植', 'goods-08', 19.9, 35, 210],
  ['线圈笔记本 A5 80页', '本册', 'goods-06', 6.5, 6.5, 5000],
  ['商务双肩包 防泼水 20升', '双肩包', 'goods-09', 89, 129, 320],
  ['头戴式蓝牙耳机 降噪款', '耳机', 'goods-07', 199, 199, 150],
  ['移动电源 10000毫安 自带线', '移动电源', 'goods-10', 59.9, 79.9, 480],
  ['纯棉圆领T恤 可印字', 'T恤', 'goods-12', 18.8, 29, 2600],
]

/** Publishes goods in every combination of what their specs offer. */
export function publishKinds(
  fields: Parameters<typeof publish>[0],
  specs: Record<string, string[]>,
  kindOf: (skuAttrs: string[]) => Omit<Parameters<typeof publish>[1][number], 'skuAttrs'>,
) {
  const kinds = $util.calcDescartes(Object.values(specs)).map((values) => [values].flat())
  return publish(
    { ...fields, stockGoodsSpecList: specList(specs) },
    kinds.map((skuAttrs) => ({ skuAttrs, ...kindOf(skuAttrs) })),
  )
}

/** The first one of the fourth level below a category of the third. */
export const categoryNamed = (name: string) =>
  allCategories.find(({ categoryName, nlevel }) => nlevel === 3 && categoryName === name)!.categoryId * 100 +
  1

/** New goods of an organisation: as they are, and where some cost more, in a gift box too. */
export function addGoods(orgCode: string, goods: readonly Offer[], fields: Partial<Goods>) {
  return goods.map(([goodsName, category, drawing, price, dearest, stockNum]) =>
    publishKinds(
      { ...fields, orgCode, goodsName, categoryId: categoryNamed(category), mainImgUrl: picture(drawing) },
      { 包装: dearest > price ? ['标准装', '礼盒装'] : ['标准装'] },
      ([packing]) => ({ sellPrice: packing === '礼盒装' ? dearest : price, stockNum }),
    ),
  )
}

/** Goods that an organisation supplies, and does not sell in a shop. */
export const offer = (orgCode: string, goods: readonly Offer[]) =>
  addGoods(orgCode, goods, { state: 0, supplied: 1 })

/** Opens all that an organisation offers to one of its customers. */
export function supplyAll(service: Readonly<Service>) {
  const sorts = supplySorts(service).flatMap(({ children }) => children)
  services.change(service.serviceId, {
    supplyState: 1,
    supplySorts: sorts.map(({ categoryId }) => categoryId),
  })
}

/** Who offers what, and who gets it. The tea company buys from three others. */
export function seedSupply(people: People, { tea, linAtTea, zhaoAtTea, wuAtTrade }: Organisations) {
  offer(tea.orgCode, teas)
  offer(wuAtTrade.orgCode, household)
  for (const customer of [asEmployee(wuAtTrade), personal(people.zheng)])
    supplyAll(serviceBetween(tea, customer)!)

  const buyer = asEmployee(linAtTea)
  const { contactsGroupId } = addGroup(tea.orgCode, 5, '物料采购')
  for (const [orgShortName, goods, buyers] of [
    ['陶然茶器', teas.slice(-2), [linAtTea, zhaoAtTea]],
    ['好家日用', household, [zhaoAtTea]],
    ['彩虹文具', household.slice(5, 7), []],
  ] as const) {
    const { orgCode } = organisations.find({ orgShortName })!
    offer(orgCode, goods)
    const [manager, ...waiters] = membersOf(orgCode).map(({ orgEmployeeNo }) => orgEmployeeNo)
    const service = serve(identityOf(2, manager!), buyer)
    changeService(service, { waiters, buyers: buyers.map(({ orgEmployeeNo }) => orgEmployeeNo) })
    supplyAll(service)
    if (buyers.length) regroup(service, tea.orgCode, contactsGroupId)
  }
  supplyAll(serviceBetween(managerOf('陶然茶器'), personal(people.lin))!)
}
