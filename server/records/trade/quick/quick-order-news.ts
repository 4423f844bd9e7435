import { AfterSalesState } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { quickOrderPage } from '@rules/pages'
import { tellChange } from '../../../reach'
import { asEmployee, identityOf } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { employees, mainManagerOf, type Employee } from '../../organisation/employee'
import { employeesWith, mayIn, staffWith, workersWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { tellStaff, type StaffNews } from '../staff-news'
import type { StoredQuickOrder } from './quick-order'
import { activeStaff } from './quick-setting'

export const seesSales = (employee: Readonly<Employee>) => mayIn(employee, business.quick, 'orders')
/** Whether somebody answers what buyers ask back, and sees no orders that would tell of it. */
export const onlyAnswers = (employee: Readonly<Employee>) =>
  !seesSales(employee) && mayIn(employee, business.quick, 'refunds')
export const seesPurchases = (employee: Readonly<Employee>) => mayIn(employee, business.purchase, 'orders')

/** The accounts of all who see an order, on both sides. */
export const quickReadersOf = ({ orgCode, buyerType, buyer }: Readonly<StoredQuickOrder>) => [
  ...staffWith(orgCode, business.quick, 'orders', 'refunds'),
  ...(buyerType === 2 ? staffWith(buyer, business.purchase, 'orders', 'refunds') : [buyer]),
]

/** Lets all of them read it anew. */
export const tellQuickOrder = (order: Readonly<StoredQuickOrder>) =>
  tellChange('quickOrder', order.quickOrderCode, quickReadersOf(order))

const sold = '/pages/mgr/quick-trade/order'

/**
 * Gives a notice to whoever sells an order, or to those who may deal with that in their place; to all of them where each has a
 * notice of its own, so that it never waits for one person. Who only answers requests hears of each.
 */
function tell(
  { orgCode, sellerEmpNo }: Readonly<StoredQuickOrder>,
  name: 'orders' | 'refunds',
  news: StaffNews,
) {
  const staff = activeStaff(orgCode, sellerEmpNo)
  const right = [business.quick, name] as const
  const able = employeesWith(orgCode, ...right)
  if (!news.list) return tellStaff(able, news)
  const own = able.filter((one) => one.orgEmployeeNo === staff.orgEmployeeNo || onlyAnswers(one))
  tellStaff(mayIn(staff, ...right) ? own : workersWith(orgCode, ...right), news)
}

/** Tells the seller what they can do with an order now: on its own page, or on the one for just that. */
export function tellSeller(
  order: Readonly<StoredQuickOrder>,
  title: string,
  words: string,
  { page, todo }: { page?: string; todo?: string } = {},
) {
  const { quickOrderCode, orgCode } = order
  tell(order, 'orders', {
    orderCode: quickOrderCode,
    title,
    words,
    todo,
    page: withQuery(page ?? `${sold}/quick-order-detail`, { quickOrderCode, orgCode }),
    list: page ? undefined : withQuery(`${sold}/quick-order-list`, { orgCode, mainState: 1 }),
  })
}

/** Tells the seller what the buyer asks for. */
export function askSeller(order: Readonly<StoredQuickOrder>, title: string, wish: string, todo: string) {
  const { quickOrderCode, orgCode } = order
  const list = withQuery(`${sold}/after-sales/quick-order-after-sales-list`, {
    orgCode,
    state: AfterSalesState.waiting,
  })
  const page = quickOrderPage(quickOrderCode, 'seller', orgCode)
  const words = `${wish}，${todo}`
  tell(order, 'refunds', { orderCode: quickOrderCode, title, words, todo: `未处理的${todo}`, page, list })
}

/** Whom the seller writes to: the person who has bought, or who deals with the order for the organisation. */
export function buyerOf({ buyerType, buyer, buyerEmpNo }: Readonly<StoredQuickOrder>) {
  if (buyerType === 1) return identityOf(1, buyer)
  const employee = employees.get(buyerEmpNo)!
  return asEmployee(employee.state === 1 && seesPurchases(employee) ? employee : mainManagerOf(buyer))
}

/** Gives the buyer a notice of what the seller has done: the colleague who has asked for it, while they may still see it. */
export function answerBuyer(order: Readonly<StoredQuickOrder>, title: string, words: string, askedBy = '') {
  const { quickOrderCode, buyerType } = order
  const asker = employees.get(askedBy)
  const mayRead = asker?.state === 1 && mayIn(asker, business.purchase, 'orders', 'refunds')
  const reader = mayRead ? asEmployee(asker) : buyerOf(order)
  const page = quickOrderPage(quickOrderCode, buyerType === 1 ? 'person' : 'purchaser', reader.orgCode)
  notify(reader, {
    title,
    content: `订单${quickOrderCode}：${words}`,
    page,
  })
}
