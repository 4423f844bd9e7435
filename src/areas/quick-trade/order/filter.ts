import { QuickOrderState } from '@contract/quick-trade/order'

/** Which quick orders a list shows. The server knows the codes; an empty one means all. */
export interface OrderFilter {
  /** The tab, and what is chosen below it. */
  main: number | ''
  sub: number | ''
  state: number | ''
  /** 1 paid, 0 not. */
  payState: 0 | 1 | ''
}

interface Part {
  code: number
  label: string
  state: number
  /** Its state says whether the orders are paid. */
  impliesPay?: boolean
}

/** A tab, with what it is divided into; the first part is all of it. */
export interface OrderTab {
  code: number
  label: string
  parts: Part[]
  /** What is asked for, where it has no parts. */
  state?: number
}

export function tabsFor(role: 'person' | 'purchaser' | 'seller', ofOne = false): OrderTab[] {
  const part = (code: number, label: string, state: number, impliesPay = false): Part => ({
    code,
    label,
    state,
    impliesPay,
  })
  const sent = ofOne || role === 'purchaser' ? '待收货' : '已发货'
  const [first, second] = role === 'seller' ? ['未付款', '已付款'] : ['已付款', '未付款']
  return [
    { code: 1, label: '全部', parts: [] },
    {
      code: 2,
      label: '处理中',
      parts: [
        part(-2, '全部', 500),
        part(1, '待发货', QuickOrderState.toShip),
        part(2, sent, QuickOrderState.sent),
        part(3, '售后中', QuickOrderState.disputed),
      ],
    },
    {
      code: 3,
      label: '已收货',
      parts: [
        part(-3, '全部', QuickOrderState.received),
        part(700, `已收货(${first})`, 900, true),
        part(800, `已收货(${second})`, 1000, true),
      ],
    },
    {
      code: 4,
      label: '其它',
      parts: [
        part(-4, '全部', 600),
        part(4, '已退款', QuickOrderState.refunded),
        part(5, '已取消', QuickOrderState.cancelled),
      ],
    },
  ]
}

/** Orders that somebody chooses from in a chat. */
export const tabsInChat: OrderTab[] = [
  { code: 1, label: '全部', parts: [] },
  { code: 2, label: '处理中', parts: [], state: 0 },
  { code: 5, label: '交易完成', parts: [], state: QuickOrderState.received },
]

/** What a page was opened with; the fields say nothing of each other. */
export function filterIn(query: Partial<Record<'mainState' | 'subState' | 'state' | 'payState', string>>) {
  const number = (text = '') => (/^-?\d+$/.test(text) ? Number(text) : '')
  const payState = number(query.payState)
  return {
    main: number(query.mainState),
    sub: number(query.subState),
    state: number(query.state),
    payState: payState === 0 || payState === 1 ? payState : '',
  } satisfies OrderFilter
}

/** After a tap on another tab. Orders that are received or over say by themselves whether they are paid. */
export const withTab = (
  filter: OrderFilter,
  { code, state, parts: [all] }: OrderTab,
  ofOne = false,
): OrderFilter => ({
  main: code,
  sub: all?.code ?? '',
  state: all?.state ?? state ?? '',
  // Lists of one buyer or seller keep it as long as it can say something.
  payState: ofOne && code !== 3 ? filter.payState : '',
})

export const withPart = (filter: OrderFilter, { code, state, impliesPay }: Part): OrderFilter => ({
  ...filter,
  sub: code,
  state,
  payState: impliesPay ? '' : filter.payState,
})
