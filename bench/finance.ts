import { timeText } from '../server/clock'
import { transaction } from '../server/database'
import { newNo } from '../server/random'
import { addReceiverAddress } from '../server/records/account/receiver-address'
import { asEmployee } from '../server/records/identity/identity'
import { quickOrders } from '../server/records/trade/quick/quick-order'
import { orderInChat, sellInChats } from '../server/seed/quick-trade'
import { newOrganisation } from '../server/tests/test-organisation'
import { timeOf } from './calls'

/** Makes an organisation that has paid for so many orders this month; gives who manages it. */
function buyerOf(count: number) {
  const [{ quickManager, orgCode: seller }, company] = [newOrganisation(), newOrganisation()]
  const { purchaseManager, mainManager, orgCode } = company
  const street = { areaId: '330106008', address: '龙井路1号' }
  addReceiverAddress(purchaseManager.userAccountNo, {
    truename: '秦月',
    mobilePhone: '13800000009',
    ...street,
  })
  const codes = sellInChats(seller, [['龙井', ['罐装', 1, 0.1]]])
  const buyer = asEmployee(purchaseManager)
  const ordered = { seller: quickManager, codes, buyer, wanted: { 罐装: 1 }, days: 0 }
  const order = quickOrders.get(orderInChat({ ...ordered, happened: ['pay'] }))!
  transaction(() => {
    for (let n = 1; n < count; n++) quickOrders.add({ ...order, quickOrderCode: newNo(), money: n / 100 })
  })
  return { phone: mainManager.phone, orgCode }
}

const monthOf = (count: number) =>
  timeOf('mgr/finance/quick-trade-purchase/getQuickOrderOutMoney', { month: timeText().slice(0, 7) }, () =>
    buyerOf(count),
  )

/** What a month with 100,000 orders has cost, beside one with a single order. */
export const finance = {
  names: ['finance-month'],
  run: async () => [
    { name: 'finance-month', median: await monthOf(100_000), unit: 'ms', baseline: await monthOf(1) },
  ],
}
