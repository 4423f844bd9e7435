import { AfterSalesState } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { shopRequestPage } from '@rules/pages'
import { tellChange } from '../../reach'
import { identityOf } from '../identity/identity'
import { notify } from '../identity/notice'
import { workersWith } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { detailOf, inTime, type AfterSales } from './after-sales'
import { tellAsked } from './after-sales-counts'
import { shopOrders } from './mall/shop-order'
import { shopReadersOf } from './mall/shop-order-news'
import { quickOrders } from './quick/quick-order'
import { answerBuyer, quickReadersOf } from './quick/quick-order-news'
import { tellStaff } from './staff-news'

/** Lets everybody who sees a request read it anew. */
export function tellRequest({ trade, orderCode, afterSalesCode, orgCode }: Readonly<AfterSales>) {
  const isMall = trade === 'shop'
  const readers = isMall
    ? shopReadersOf(shopOrders.get(orderCode)!)
    : quickReadersOf(quickOrders.get(orderCode)!)
  tellChange('afterSales', afterSalesCode, readers)
  tellAsked(orgCode, trade)
}

/** Gives those who answer the buyers of a shop a notice of what one of them asks. */
export const askShop = ({ orgCode, afterSalesCode, orderCode, refundTotalMoney }: Readonly<AfterSales>) =>
  tellStaff(workersWith(orgCode, business.shop, 'refunds'), {
    orderCode,
    title: '买家申请退款',
    words: `希望退款¥${refundTotalMoney}，${inTime}`,
    // Colleagues may have answered some of them.
    todo: `未处理的${inTime}`,
    page: shopRequestPage(afterSalesCode, orgCode),
    list: withQuery('/pages/mgr/shop/order/after-sales/shop-order-after-sales-list', {
      orgCode,
      state: AfterSalesState.waiting,
    }),
  })

/** Gives the buyer a notice of what became of a request. */
export function tellBuyer(request: Readonly<AfterSales>, title: string) {
  const { trade, orderCode, buyer, afterSalesCode } = request
  const words = detailOf(request, false)
  if (trade === 'quick') return answerBuyer(quickOrders.get(orderCode)!, title, words, request.askedBy)
  const content = `订单${orderCode}：${words}`
  notify(identityOf(1, buyer), { title, content, page: shopRequestPage(afterSalesCode) })
}
