import type { QuickBuyer } from '@contract/quick-trade/order'
import { read } from '@/shell/http'
import { tabsFor } from './filter'
import { orderAt, seeOrder, type Query, type Viewer } from './orderSides'

/** The buyer to whom a seller's list is narrowed; empty for all. */
export const buyerIn = ({ buyerType, buyerCode = '', buyerOrgCode = '' }: Query): QuickBuyer => ({
  buyerType: buyerType === '1' ? 1 : buyerType === '2' ? 2 : '',
  buyerCode,
  buyerOrgCode,
})

/** What the seller is to know before an order ends of which only its buyer says that it is paid. */
const toldOnly = (money: number, deed: string) =>
  `买方称已转账¥${money},贵企业尚未确认到帐。${deed}后订单结束;如已到帐,请把款项转账退回买方`

const sold = '/pages/mgr/quick-trade/order'
const soldRequests = `${sold}/after-sales/quick-order-after-sales`

/** An employee of the organisation that sold, to everybody or to one buyer. */
export const seller: Viewer = (query) => {
  const { orgCode = '' } = query
  const buyer = buyerIn(query)
  const pages = {
    orders: `${sold}/quick-order-list`,
    order: `${sold}/quick-order-detail`,
    log: `${sold}/quick-order-log`,
    logistics: `${sold}/logistics/quick-order-logistics-record`,
    address: `${sold}/quick-order-update-address`,
    request: `${soldRequests}-detail`,
    requestLog: `${soldRequests}-log`,
  }
  return {
    role: 'seller',
    family: 'mgr/quick-trade/',
    orgCode,
    titles: {
      orders: '商品交易订单管理',
      order: '商品交易订单',
      requests: '商品交易售后管理',
      request: '售后单详情',
      transfer: '商品交易线下确认收款',
    },
    page: (asked) => read('mgr/quick-trade/order/pageQuickOrder', { ...asked, ...buyer }, { orgCode }),
    one: 'mgr/quick-trade/order/getQuickOrder',
    pages,
    tabs: tabsFor('seller'),
    counter: buyer.buyerType ? undefined : 'orgQuickOrderDeal',
    deeds: [
      {
        label: '取消订单',
        flag: 'showSellerCancleButton',
        call: 'mgr/quick-trade/order/cancleQuickOrder',
        title: '确认取消此订单',
        text: ({ money, payOrderRecord }) =>
          payOrderRecord?.unconfirmed ? toldOnly(money, '取消') : '未付款未发货订单商家可以取消',
        done: '取消成功',
        failed: '取消失败:',
        noAnswer: '取消异常',
      },
      {
        label: '去发货',
        flag: 'sellerSendGoodsButton',
        main: true,
        page: orderAt(`${sold}/logistics/quick-order-send`, orgCode),
      },
      {
        label: '确认收款',
        flag: 'sellerConfirmTransferButton',
        main: true,
        page: orderAt(`${sold}/quick-order-receiver-pay-offline`, orgCode),
      },
      {
        label: '处理售后',
        flag: 'sellerAfterSalesSeeButton',
        main: true,
        page: orderAt(pages.request, orgCode),
      },
      { label: '查看售后', flag: 'sellerAfterSalesReadButton', page: orderAt(pages.request, orgCode) },
    ],
    answers: [
      seeOrder(pages.order, orgCode),
      {
        label: '拒绝',
        flag: 'refuseButton',
        call: 'mgr/quick-trade/after-sales/refuseAfterSalesQuick',
        title: '拒绝售后申请',
        refuses: true,
        done: '拒绝成功',
        failed: '拒绝失败:',
        noAnswer: '拒绝异常',
      },
      {
        label: '同意',
        flag: 'agreeButton',
        main: true,
        call: 'mgr/quick-trade/after-sales/agreeAfterSalesQuick',
        title: '确认同意此售后单',
        text({ afterSalesType, refundTotalMoney, byTransfer, unconfirmed }) {
          if (afterSalesType === 1) return '同意后商品交易订单将取消(不可恢复),请确认'
          if (unconfirmed) return toldOnly(refundTotalMoney, '同意')
          return byTransfer
            ? `买方的货款已直接转账给贵企业,同意后请把¥${refundTotalMoney}转账退回买方,请确认`
            : `同意后商品交易订单将退款¥${refundTotalMoney}给买方,请确认`
        },
        done: '同意售后单成功',
        failed: '同意失败:',
        noAnswer: '同意异常',
      },
    ],
  }
}
