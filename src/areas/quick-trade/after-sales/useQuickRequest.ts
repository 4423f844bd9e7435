import type { AfterSalesQuick } from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import { afterSalesDetail, afterSalesSummary } from '@/components/order/afterSales'
import type { OrderDetail, OrderSummary } from '@/components/order/order'
import { useDeeds } from '@/components/order/useDeeds'
import { usePage } from '@/components/page/usePage'
import { changed } from '@/shell/changes'
import { change } from '@/shell/http'
import { useAppData } from '@/store/appData'
import type { OrderSide, QuickRequestChange } from '../order/orderSides'

/** Tells what buyers ask back of quick orders to one side, in a list and on a page. */
export function useQuickRequest({ role, orgCode, pages, answers }: OrderSide) {
  const { navigateTo } = usePage()
  const buttonsOf = useDeeds<AfterSalesQuick, QuickRequestChange>({
    send: (call, { afterSalesQuickCode }, refuseReason) =>
      change(call, { afterSalesQuickCode, refuseReason }, { orgCode }),
    changed({ afterSalesQuickCode, quickOrderCode }) {
      changed('afterSales', afterSalesQuickCode)
      changed('quickOrder', quickOrderCode)
    },
  })
  const sells = role === 'seller'
  const to =
    (page: string, { afterSalesQuickCode }: AfterSalesQuick) =>
    () =>
      navigateTo(withQuery(page, { afterSalesQuickCode, orgCode }))

  const summary = (request: AfterSalesQuick): OrderSummary =>
    afterSalesSummary(request, {
      code: request.afterSalesQuickCode,
      orderCode: request.quickOrderCode,
      party: sells
        ? { name: `买家：${request.buyerName}`, logo: request.buyerLogo, kind: 2 }
        : { name: `商家：${request.sellerName}`, logo: request.sellerLogo, kind: 2 },
      buttons: buttonsOf(request, answers),
      open: to(pages.request, request),
    })

  function detail(request: AfterSalesQuick): OrderDetail {
    const [newest] = request.consultList
    const seller: [string, string] = ['商家名称', request.sellerName]
    const other = sells
      ? { imUserId: request.buyerUserImUserId, name: request.buyerName, picture: request.buyerLogo }
      : { imUserId: request.sellerUserImUserId, name: request.sellerName, picture: request.sellerLogo }
    return afterSalesDetail(request, {
      code: request.afterSalesQuickCode,
      order: ['商品交易订单', request.quickOrderCode],
      parties: sells ? [seller, ['买家', request.buyerName]] : [seller],
      news: newest
        ? [
            {
              icon: 'order',
              text: `协商历史：${newest.content || newest.title}`,
              time: newest.createTime,
              open: to(pages.requestLog, request),
            },
          ]
        : [],
      contact: {
        label: sells ? '买家' : '商家',
        kind: 6,
        people: [other],
        myUserId: useAppData().getIdentityByOrgCode(orgCode).imUserId,
        nobody: sells ? '未找到买家信息' : '未找到商家信息',
      },
      buttons: buttonsOf(request, answers),
    })
  }

  return { summary, detail }
}
