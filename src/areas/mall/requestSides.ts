import type { PageAsk, PageData } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { AfterSalesShop } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { requestStates } from '@/components/order/afterSales'
import type { Deed } from '@/components/order/useDeeds'
import { read } from '@/shell/http'

type OneRequest = Pick<AfterSalesShop, 'afterSalesShopCode'>
/** The calls that answer a request, or take it back; whoever refuses it tells why. */
export type ShopRequestChange = PathFor<OneRequest, null> | 'mgr/shop/after-sales-shop/refuseAfterSalesShop'

/** Who looks at what was asked back of the orders of a shop: the same list and page for all, with what differs here. */
export interface RequestSide {
  /** What the list is called. */
  title: string
  /** The viewer bought; else the viewer sells. */
  buys: boolean
  /** The organisation for which the viewer acts. */
  orgCode?: string
  /** The tabs above the list. */
  states?: Record<string, number | ''>
  page: (asked: PageAsk & { state: number | '' }) => Promise<PageData<AfterSalesShop>>
  /** The call that gives one of them. */
  one: PathFor<OneRequest, AfterSalesShop>
  /** What can be done with one, in the list and on its page. */
  answers: Deed<AfterSalesShop, ShopRequestChange>[]
}

const own = '/pages/mgr/personal/shoporder'

/** The person who bought. */
export const buyersRequests: RequestSide = {
  title: '退款/售后',
  buys: true,
  page: (asked) => read('shop-order/after-sales/pageMyAfterSalesShop', asked),
  one: 'shop-order/after-sales/getAfterSalesShop',
  answers: [
    {
      label: '查看订单',
      flag: 'shopOrderCode',
      page: ({ shopOrderCode }) => withQuery(`${own}/shop-order-personal-detail`, { shopOrderCode }),
    },
    {
      label: '取消',
      flag: 'agreeButton',
      call: 'shop-order/after-sales/cancleAfterSalesShop',
      title: '是否确认取消此售后单',
      text: () => '取消后不可恢复是否确认',
      done: '售后单取消成功!',
      failed: '取消失败:',
    },
  ],
}

const sold = '/pages/mgr/shop/order'

/** An employee of the organisation whose shop has sold. */
export const sellersRequests = (orgCode: string): RequestSide => ({
  title: '商城退款/售后管理',
  buys: false,
  orgCode,
  states: requestStates,
  page: (asked) => read('mgr/shop/after-sales-shop/pageAfterSalesShop', asked, { orgCode }),
  one: 'mgr/shop/after-sales-shop/getAfterSalesShop',
  answers: [
    {
      label: '查看订单',
      flag: 'shopOrderCode',
      page: ({ shopOrderCode }) => withQuery(`${sold}/shop-order-detail`, { shopOrderCode, orgCode }),
    },
    {
      label: '拒绝',
      flag: 'refuseButton',
      call: 'mgr/shop/after-sales-shop/refuseAfterSalesShop',
      title: '拒绝售后申请',
      refuses: true,
      done: '售后单拒绝成功!',
      failed: '售后单拒绝:',
    },
    {
      label: '同意',
      flag: 'agreeButton',
      main: true,
      call: 'mgr/shop/after-sales-shop/agreeAfterSalesShop',
      title: '是否确认同意此售后单',
      text: ({ afterSalesTypeDesc, refundTotalMoney }) =>
        `售后单类型:${afterSalesTypeDesc},退款金额:${refundTotalMoney}`,
      done: '售后单同意成功!',
      failed: '同意失败:',
    },
  ],
})
