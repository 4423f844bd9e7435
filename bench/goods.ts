import { transaction } from '../server/database'
import { findByPhone } from '../server/records/account/account'
import { serve } from '../server/records/contacts/customer'
import { asEmployee, personal } from '../server/records/identity/identity'
import type { Goods } from '../server/records/trade/goods/goods'
import { addGoods } from '../server/seed/goods'
import { supplyAll } from '../server/seed/supply'
import { newOrganisation } from '../server/tests/test-organisation'
import { timeOf } from './calls'

const names = [
  '明前西湖龙井',
  '雨前龙井',
  '正山小种',
  '宜兴紫砂壶',
  '骨瓷茶杯',
  '商务双肩包',
  '蓝牙耳机',
  '洋槐蜂蜜',
]

/** Makes organisations that have so many goods each. */
const organisationsWith = (counts: number[], fields: Partial<Goods> = {}) =>
  counts.map((count) =>
    transaction(() => {
      const organisation = newOrganisation()
      for (let n = 0; n < count; n++) {
        const [name, price] = [`${names[n % names.length]} ${n}号`, 1 + (n % 977)]
        addGoods(organisation.orgCode, [[name, '绿茶', 'goods-01', price, price, n % 400]], fields)
      }
      return organisation
    }),
  )

/** Makes shops that sell so many goods each; gives who runs the first one. */
function fill(...counts: number[]) {
  const [{ orgCode, shopManager }] = organisationsWith(counts) as [ReturnType<typeof newOrganisation>]
  return { phone: shopManager.phone, orgCode }
}

/** Makes somebody who is supplied by 20 organisations with so many goods each. */
function supplied(count: number) {
  const { phone } = newOrganisation().employee
  const buyer = personal(findByPhone(phone)!)
  for (const { employee } of organisationsWith(Array(20).fill(count), { state: 0, supplied: 1 }))
    transaction(() => supplyAll(serve(asEmployee(employee), buyer)))
  return { phone }
}

const page = { pageNo: 1, pageSize: 10 }
const ownList = (count: number) =>
  timeOf(
    'mgr/shop/goods/pageShopGoods',
    { ...page, goodsName: '龙井', state: 1, orderType: 5, salesOver: '' },
    () => fill(count),
  )
const search = (count: number) =>
  timeOf('goods-search/searchGoodsList', { ...page, keyword: '龙井', orderType: 7 }, () => ({
    phone: fill(50, count).phone,
  }))

const supply = (count: number) =>
  timeOf(
    'supply/goods/search/searchSupplyGoodsByShopList',
    { ...page, keyword: '龙井', orderType: 4, indentityType: 1 },
    () => supplied(count),
  )

/** The seller's list of 50,000 goods, searched and sorted, beside that of 50; the search among 200,000, beside few;
 * and that among 50,000 goods of 20 suppliers, beside 1,000. */
export const goods = {
  names: ['goods-list', 'goods-search', 'supply-search'],
  run: async () => [
    { name: 'goods-list', median: await ownList(50_000), unit: 'ms', baseline: await ownList(50) },
    { name: 'goods-search', median: await search(200_000), unit: 'ms', baseline: await search(0) },
    { name: 'supply-search', median: await supply(2500), unit: 'ms', baseline: await supply(50) },
  ],
}
