import { ShopOrderState, type ShopOrder, type ShopOrderGoods } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { goodsPage, shopPage } from '@rules/pages'
import { refundFacts } from '@/components/order/afterSales'
import type { OrderDetail, OrderLine, OrderParty, OrderSummary, Turn } from '@/components/order/order'
import { useDeeds } from '@/components/order/useDeeds'
import { usePage } from '@/components/page/usePage'
import { factsOf } from '@/components/text/FactList.vue'
import { changed } from '@/shell/changes'
import { change } from '@/shell/http'
import type { OrderSide, ShopOrderChange } from './orderSides'

/** What a page adds to what its side can do: dialogs of its own, and whom to write to. */
interface Edits {
  line?: (order: ShopOrder, goods: ShopOrderGoods) => OrderLine['buttons'] | false
  foot?: (order: ShopOrder) => OrderDetail['buttons']
  contact?: (order: ShopOrder) => OrderDetail['contact']
}

export const lineOf = (goods: ShopOrderGoods): OrderLine => ({
  key: goods.goodsSkuCode,
  name: goods.goodsName,
  picture: goods.skuImgUrl,
  spec: goods.skuSpec,
  price: goods.sellPrice,
  amount: goods.goodsAmount,
})

/** Tells orders of a shop to one side, in a list and on a page. */
export function useShopOrder(side: OrderSide) {
  const { navigateTo } = usePage()
  const buttonsOf = useDeeds<ShopOrder, ShopOrderChange>({
    send: (call, { shopOrderCode }) => change(call, { shopOrderCode }, { orgCode: side.orgCode }),
    changed: ({ shopOrderCode }) => changed('shopOrder', shopOrderCode),
  })
  const to = (page: string, query: Record<string, string | undefined>) => () =>
    navigateTo(withQuery(page, query))
  const { orgCode, buys } = side

  const party = ({ shopName, shopLogo, shopCode, userName, userLogo }: ShopOrder): OrderParty =>
    buys
      ? { name: shopName, logo: shopLogo, kind: 2, open: () => navigateTo(shopPage(shopCode)) }
      : { name: `买家：${userName}`, logo: userLogo, kind: 1 }

  const line = (goods: ShopOrderGoods): OrderLine => ({
    ...lineOf(goods),
    ...(side.plain && { spec: `${goods.skuSpec} · 7天无理由退换` }),
  })

  /** Red for who has to do something about the order, blue while others do. */
  function turn(order: ShopOrder): Turn {
    if (buys ? order.showPayButton : order.showSendGoodsButton || order.mayAnswerRefund) return 'mine'
    return [ShopOrderState.toPay, ShopOrderState.toShip, ShopOrderState.sent].includes(order.state)
      ? 'theirs'
      : 'over'
  }

  function deadlines({ showPayButton, showDeliveryButton, state, payEndTime, deliveryEndTime }: ShopOrder) {
    const isSent = buys ? showDeliveryButton : state === ShopOrderState.sent
    return [
      showPayButton && buys && `请在${payEndTime}前付款,超时订单自动取消`,
      showPayButton && !buys && `${payEndTime}前不付款,超时订单自动取消`,
      isSent && `超过${deliveryEndTime}时间,系统自动确认收货`,
    ].filter((note) => note !== false && note !== undefined)
  }

  const summary = (order: ShopOrder): OrderSummary => ({
    party: side.plain && buys ? undefined : party(order),
    state: side.plain ? undefined : order.orderStateDesc,
    number: buys && !side.plain ? undefined : order.shopOrderCode,
    turn: turn(order),
    time: order.createTime,
    lines: order.shopOrderGoodsList.map(line),
    total: {
      label: '实付：',
      money: order.money,
      postage: Number(order.postageMoney) > 0 ? `邮费:${order.postageMoney}` : '包邮',
    },
    notes: side.plain ? [] : deadlines(order),
    buttons: buttonsOf(order, side.deeds),
    open: to(side.detail, { shopOrderCode: order.shopOrderCode, orgCode }),
  })

  function detail(order: ShopOrder, edits: Edits = {}): OrderDetail {
    const { shopOrderCode, logisticsBill: bill, payOrderRecord: paid, showLogisticsButton } = order
    const newest = bill?.logisticsRecordList[0]
    const logistics = to(side.logistics, { shopOrderCode, orgCode })
    return {
      state: order.orderStateDesc,
      notes: deadlines(order),
      news: newest
        ? [{ icon: 'truck', text: newest.recordDesc, time: newest.recordTime, open: logistics }]
        : [],
      receiver: { text: `${order.receiver} ${order.phone}`, address: order.receiveAddr, buttons: [] },
      goods: {
        parties: [party(order)],
        lines: order.shopOrderGoodsList.map((goods) => ({
          ...line(goods),
          open: () => navigateTo(goodsPage(goods.goodsCode)),
          buttons: edits.line?.(order, goods) || [],
        })),
        sums: [
          { label: buys ? '留言：' : '买家留言：', value: order.buyerNote },
          { label: '商品总价', value: `¥${order.goodsMoney}` },
          { label: '运费', value: `¥${order.postageMoney}` },
          { label: '订单总价', value: `¥${order.money}`, sum: true },
        ],
      },
      facts: [
        {
          title: '订单信息',
          facts: factsOf(
            ['订单编号', shopOrderCode, true],
            ['下单时间', order.createTime],
            [
              '物流名称',
              (buys && !showLogisticsButton ? undefined : bill?.logisticsCompanyName) || undefined,
            ],
            ['物流单号', (showLogisticsButton && bill?.logisticsCode) || undefined, true],
            ['支付交易号', paid?.payOrderSerialCode],
            ['支付方式', paid?.channelName],
            ['付款时间', paid?.payTime],
            ['发货时间', order.sendTime],
          ),
        },
        ...(order.refundList ?? []).map((refund, place) => ({
          title: `退款信息${place ? place + 1 : ''}`,
          facts: refundFacts(refund),
        })),
      ],
      contact: edits.contact?.(order),
      buttons: [
        ...buttonsOf(
          order,
          side.deeds.filter(({ label }) => side.atFoot.includes(label)),
        ),
        ...(edits.foot?.(order) ?? []),
      ],
    }
  }

  return { summary, detail }
}
