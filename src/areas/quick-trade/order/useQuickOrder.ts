import {
  QuickOrderState,
  type QuickOrder,
  type QuickOrderGoods,
  type QuickPayRecord,
} from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import { sumText } from '@/components/goods/sumText'
import type { OrderContact, OrderDetail, OrderLine, OrderParty, OrderSummary } from '@/components/order/order'
import { useDeeds } from '@/components/order/useDeeds'
import { usePage } from '@/components/page/usePage'
import { factsOf, type Fact } from '@/components/text/FactList.vue'
import { copyText } from '@/platform/phone'
import { changed } from '@/shell/changes'
import { change } from '@/shell/http'
import type { OrderSide, QuickOrderChange } from './orderSides'

/** The changes that a page offers by dialogs of its own. */
interface Edits {
  price?: (goods: QuickOrderGoods) => unknown
  postage?: () => unknown
  note?: () => unknown
  /** Where the buyer transfers the money. */
  account?: () => unknown
}

/** How an order was paid. What is told of a transfer can be corrected by the buyer. */
export function paymentFacts(paid: QuickPayRecord, correct?: () => unknown): Fact[] {
  const transfer = paid.payType === 2 ? paid : undefined
  const change = transfer && correct && { label: '修改转账', run: correct }
  return [
    ...factsOf(['支付交易号', paid.payOrderSerialCode, true]),
    { label: '支付方式', value: paid.channelName, change },
    ...factsOf(
      ['付款时间', paid.payTime],
      ['侍款备注(买家)', transfer?.buyerPayNote],
      ['收款备注(卖家)', transfer?.payNote],
    ),
    ...factsOf(['付款凭证(买家)', transfer?.buyerPayProof], ['收款凭证(卖家)', transfer?.payProof]).map(
      (fact) => ({ ...fact, isPicture: true }),
    ),
  ]
}

const { toShip, sent, disputed, received } = QuickOrderState
const underWay = [toShip, sent, disputed]

/** Tells quick orders to one side, in a list and on a page. */
export function useQuickOrder(side: OrderSide) {
  const { navigateTo } = usePage()
  const { role, orgCode, pages } = side
  const buttonsOf = useDeeds<QuickOrder, QuickOrderChange>({
    send: (call, { quickOrderCode, toldSeen }) => change(call, { quickOrderCode, toldSeen }, { orgCode }),
    changed: ({ quickOrderCode }) => changed('quickOrder', quickOrderCode),
  })
  const sells = role === 'seller'
  const to =
    (page: string, { quickOrderCode }: QuickOrder) =>
    () =>
      navigateTo(withQuery(page, { quickOrderCode, orgCode }))

  const sellerPerson = (order: QuickOrder) => order.sellerEmployeeOutsideName || order.sellerEmployeeName
  const buyerPerson = (order: QuickOrder) => order.buyerEmployeeOutsideName || order.buyerEmployeeName
  const named = (label: string, name: string) => (name ? label + name : '')

  const buyer = (order: QuickOrder, staff: string): OrderParty => ({
    name: `买家：${order.buyerName}`,
    logo: order.buyerLogo,
    kind: 2,
    people: named(staff, buyerPerson(order)),
  })
  const seller = (order: QuickOrder): OrderParty => ({
    name: `卖家：${order.sellerOrgName}`,
    logo: order.sellerOrgLogo,
    kind: 2,
    people: named('销售员：', sellerPerson(order)),
  })

  const line = (goods: QuickOrderGoods): OrderLine => ({
    key: goods.quickGoodsSkuCode,
    name: goods.quickGoodsName,
    spec: goods.skuName,
    price: goods.sellPrice,
    amount: goods.goodsAmount,
  })

  /** Paying goes its own way: it is told while the order is under way, and once it is received. */
  const state = ({ state, orderStateDesc, payStateDesc }: QuickOrder, told: QuickOrderState[]) =>
    orderStateDesc + (told.includes(state) ? `(${payStateDesc})` : '')

  const summary = (order: QuickOrder): OrderSummary => {
    const buttons = buttonsOf(order, side.deeds)
    return {
      party: sells ? buyer(order, '买家员工：') : seller(order),
      number: order.quickOrderCode,
      time: order.createTime,
      buttons,
      state: state(order, side.tellsPay ?? [toShip, sent, received]),
      turn: buttons.some(({ main }) => main) ? 'mine' : underWay.includes(order.state) ? 'theirs' : 'over',
      done: order.state === received,
      lines: order.quickOrderGoodsList.map(line),
      folds: true,
      total: {
        label: '金额：',
        money: order.money,
        open: order.open,
        postage: `(运费:${order.postageMoney})`,
      },
      notes: [
        role === 'purchaser' && named('采购员：', buyerPerson(order)),
        sells && named('销售员：', sellerPerson(order)),
      ].filter((note): note is string => !!note),
      open: side.chooses ? undefined : to(pages.order, order),
    }
  }

  /** What happened last, and where the goods are. */
  function news(order: QuickOrder): OrderDetail['news'] {
    const [step] = order.orderLogList
    const parcel = order.logisticsBill?.logisticsRecordList[0]
    return [
      step && {
        icon: 'order',
        text: `订单操作记录：${step.title}`,
        time: step.createTime,
        open: to(pages.log, order),
      },
      parcel && {
        icon: 'truck',
        text: `物流信息：${parcel.recordDesc}`,
        time: parcel.recordTime,
        open: to(pages.logistics, order),
      },
    ].filter((one) => one !== undefined)
  }

  function receiver(order: QuickOrder): OrderDetail['receiver'] {
    const { receiver, phone, receiveAddr } = order
    const address = `收货人:${receiver}\n收货电话:${phone}\n收货地址:${receiveAddr}`
    const changes = sells ? order.sellerUpdateAddress : order.buyerUpdateAddress
    return {
      text: `收货人: ${receiver}  ${phone}`,
      address: receiveAddr,
      buttons: [
        ...(changes ? [{ label: '修改', run: to(pages.address, order) }] : []),
        { label: '复制', run: () => copyText(address) },
      ],
    }
  }

  function detail(order: QuickOrder, contact: OrderContact, edits: Edits = {}): OrderDetail {
    const { payOrderRecord: paid } = order
    const { price, account } = edits
    const edit = (label: string, flag?: boolean, run?: () => unknown) =>
      flag && run ? { label, run } : undefined
    const correct = side.correction && order.buyerUpdateTransfer ? to(side.correction, order) : undefined

    return {
      state: state(order, [toShip, received]),
      notes: [],
      contact,
      news: news(order),
      receiver: receiver(order),
      goods: {
        title: '订单商品',
        parties: {
          seller: [buyer(order, '对方员工: '), seller(order)],
          purchaser: [seller(order), buyer(order, '采购员: ')],
          person: [seller(order)],
        }[role],
        lines: order.quickOrderGoodsList.map((goods) => ({
          ...line(goods),
          buttons:
            price && order.showGoodsPriceButton ? [{ label: '修改商品价格', run: () => price(goods) }] : [],
        })),
        sums: [
          { label: '买家备注', value: order.buyerNote || '买家未备注' },
          !!order.offerNote && { label: '商家留言', value: order.offerNote },
          sells && {
            label: '卖家备注',
            value: order.sellerNote || '卖家未备注',
            change: edit('修改', order.showSellerNoteButton, edits.note),
          },
        ].filter((sum) => sum !== false),
      },
      facts: [
        {
          title: '金额信息',
          facts: [
            { label: '商品总价', value: sumText(order.goodsMoney, order.open) },
            {
              label: '运费',
              value: `¥${order.postageMoney}`,
              change: edit('修改运费', order.showPostageButton, edits.postage),
            },
            { label: '总计', value: sumText(order.money, order.open), sum: true },
          ],
        },
        {
          title: '订单信息',
          facts: factsOf(['订单编号', order.quickOrderCode, true], ['下单时间', order.createTime]),
        },
        account &&
          order.sellerUpdateAccount && {
            title: '线下收款账户',
            facts: [
              {
                label: '收款账户',
                value: order.orgReceiveAccount || '未设置',
                change: { label: '修改', run: account },
              },
            ],
          },
        paid && { title: '付款信息', facts: paymentFacts(paid, correct) },
      ].filter((part) => !!part),
      buttons: buttonsOf(order, side.deeds),
    }
  }

  return { summary, detail }
}
