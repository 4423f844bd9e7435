import type { AfterSalesShop } from '@contract/mall'
import { shopRequestPage } from '@rules/pages'
import { afterSalesDetail, afterSalesSummary } from '@/components/order/afterSales'
import type { OrderDetail, OrderLine, OrderParty, OrderSummary } from '@/components/order/order'
import { useDeeds } from '@/components/order/useDeeds'
import { usePage } from '@/components/page/usePage'
import { changed } from '@/shell/changes'
import { change } from '@/shell/http'
import type { RequestSide, ShopRequestChange } from './requestSides'

/** The one kind of goods that a request is about; none where that is the whole order. */
const linesOf = ({ goodsName, skuSpec, ...request }: AfterSalesShop): OrderLine[] =>
  request.afterSalesType === 1
    ? []
    : [
        {
          key: goodsName,
          name: goodsName,
          spec: `规格: ${skuSpec}`,
          picture: request.skuImgUrl,
          price: request.sellPrice,
          amount: request.goodsAmount,
        },
      ]

/** Tells what buyers ask back of the orders of a shop to one side, in a list and on a page. */
export function useShopRequest({ buys, orgCode, answers }: RequestSide) {
  const { navigateTo } = usePage()
  const buttonsOf = useDeeds<AfterSalesShop, ShopRequestChange>({
    send: (call, { afterSalesShopCode }, refuseReason) =>
      change(call, { afterSalesShopCode, refuseReason }, { orgCode }),
    changed({ afterSalesShopCode, shopOrderCode }) {
      changed('afterSales', afterSalesShopCode)
      changed('shopOrder', shopOrderCode)
    },
  })
  const party = ({ shopName, shopLogo, userShowName, userLogo }: AfterSalesShop): OrderParty =>
    buys
      ? { name: shopName, logo: shopLogo, kind: 2 }
      : { name: `买家：${userShowName}`, logo: userLogo, kind: 1 }

  const summary = (request: AfterSalesShop): OrderSummary =>
    afterSalesSummary(request, {
      code: request.afterSalesShopCode,
      orderCode: request.shopOrderCode,
      party: party(request),
      lines: linesOf(request),
      buttons: buttonsOf(request, answers),
      open: () => navigateTo(shopRequestPage(request.afterSalesShopCode, orgCode)),
    })

  function detail(request: AfterSalesShop): OrderDetail {
    const lines = linesOf(request)
    return afterSalesDetail(request, {
      code: request.afterSalesShopCode,
      order: ['订单编号', request.shopOrderCode],
      parties: [buys ? ['商家名称', request.shopName] : ['买家', request.userShowName]],
      news: [],
      goods: lines.length ? { parties: [party(request)], lines, sums: [] } : undefined,
      photos: { title: '申请照片', photos: request.applyImg },
      steps: request.consultList,
      buttons: buttonsOf(request, answers),
    })
  }

  return { summary, detail }
}
