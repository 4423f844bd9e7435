import { addReceiverAddress } from '../server/records/account/receiver-address'
import { transaction } from '../server/database'
import { register } from '../server/records/account/account'
import { shopOrders } from '../server/records/trade/mall/shop-order'
import { plainSku, sell } from '../server/seed/goods'
import { order } from '../server/seed/orders'
import { newOrganisation } from '../server/tests/test-organisation'
import { timeOf } from './calls'

const shops = 10
const people = 100

/** Adds so many orders of some people at some shops; gives the first of both. */
const fill = (count: number) =>
  transaction(() => {
    const sellers = Array.from({ length: shops }, () => newOrganisation())
    const buyers = Array.from({ length: people }, (_, n) => register({ phone: String(15000000000 + n) }))
    const street = { areaId: '330106008', address: '龙井路1号' }
    addReceiverAddress(buyers[0]!.userAccountNo, {
      truename: '何佳怡',
      mobilePhone: '13800000009',
      ...street,
    })
    const made = sellers.map(({ orgCode }) => {
      const [tea] = sell(orgCode, [['明前西湖龙井 特级 250克', '绿茶', 'goods-01', 398, 468, 9]])
      return shopOrders.get(order(buyers[0]!.userAccountNo, [[plainSku(tea!), 1]], 0, 30))!
    })
    for (let n = 0; n < count; n++)
      shopOrders.add({
        ...made[n % shops]!,
        shopOrderCode: `7${n}`,
        userAccountNo: buyers[Math.trunc(n / shops) % people]!.userAccountNo,
      })
    return { buyer: buyers[0]!, seller: sellers[0]! }
  })

const ask = { pageNo: 1, pageSize: 20, state: 30 }
const ofPerson = (count: number) =>
  timeOf('shop-order/pagePersonalShopOrder', ask, () => ({ phone: fill(count).buyer.phone }))
const ofShop = (count: number) =>
  timeOf('mgr/shop/shop-order/pageShopOrder', ask, () => {
    const { orgCode, shopManager } = fill(count).seller
    return { phone: shopManager.phone, orgCode }
  })

/** The orders of a person who has made a hundredth of 1,000,000, and of a shop with a tenth, beside the same of 5,000. */
export const orders = {
  names: ['order-list', 'order-list-shop'],
  run: async () => [
    { name: 'order-list', median: await ofPerson(1_000_000), unit: 'ms', baseline: await ofPerson(5000) },
    { name: 'order-list-shop', median: await ofShop(1_000_000), unit: 'ms', baseline: await ofShop(5000) },
  ],
}
