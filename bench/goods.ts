import { transaction } from '../server/database'
import { addGoods } from '../server/seed/goods'
import { newOrganisation } from '../server/test-organisation'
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

/** Makes shops that sell so many goods each; gives who runs the first one. */
function fill(...counts: number[]) {
  const [shop] = counts.map((count) =>
    transaction(() => {
      const { orgCode, shopManager } = newOrganisation()
      for (let n = 0; n < count; n++) {
        const [name, price] = [`${names[n % names.length]} ${n}号`, 1 + (n % 977)]
        addGoods(orgCode, [[name, '绿茶', 'goods-01', price, price, n % 400]], {})
      }
      return { phone: shopManager.phone, orgCode }
    }),
  )
  return shop!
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

/** The seller's list of 50,000 goods, searched and sorted, beside that of 50; the search among 200,000, beside few. */
export const goods = {
  names: ['goods-list', 'goods-search'],
  run: async () => [
    { name: 'goods-list', median: await ownList(50_000), unit: 'ms', baseline: await ownList(50) },
    { name: 'goods-search', median: await search(200_000), unit: 'ms', baseline: await search(0) },
  ],
}
