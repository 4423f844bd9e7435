import { withQuery } from '@rules/addresses'
import { quickOrderPage } from '@rules/pages'
import { asEmployee, identityOf } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { employees, mainManagerOf, type Employee } from '../../organisation/employee'
import { mayIn, staffWith, workersWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import type { StoredQuickOrder } from './quick-order'
import { activeStaff } from './quick-setting'

export const seesSales = (employee: Readonly<Employee>) => mayIn(employee, business.quick, 702)
export const seesPurchases = (employee: Readonly<Employee>) => mayIn(employee, business.purchase, 302)

/** The accounts of all who see an order, on both sides. */
export const quickReadersOf = ({ orgCode, buyerType, buyer }: Readonly<StoredQuickOrder>) => [
  ...staffWith(orgCode, business.quick, 702, 703),
  ...(buyerType === 2 ? staffWith(buyer, business.purchase, 302, 303) : [buyer]),
]

/** Gives the seller a notice of what waits for an answer: whoever sells the order, or those who may answer in their place. */
export function askSeller(order: Readonly<StoredQuickOrder>, title: string, words: string, page?: string) {
  const { orgCode, sellerEmpNo, quickOrderCode } = order
  const to = page
    ? withQuery(page, { quickOrderCode, orgCode })
    : quickOrderPage(quickOrderCode, 'seller', orgCode)
  const staff = activeStaff(orgCode, sellerEmpNo)
  // Transfers are confirmed by those who have the orders, requests are answered by others.
  const answers = [business.quick, page ? 702 : 703] as const
  for (const employee of mayIn(staff, ...answers) ? [staff] : workersWith(orgCode, ...answers))
    notify(asEmployee(employee), { title, content: `订单${quickOrderCode}的买家${words}。`, page: to })
}

/** Whom the seller writes to: the person who has bought, or who deals with the order for the organisation. */
export function buyerOf({ buyerType, buyer, buyerEmpNo }: Readonly<StoredQuickOrder>) {
  if (buyerType === 1) return identityOf(1, buyer)
  const employee = employees.get(buyerEmpNo)!
  return asEmployee(employee.state === 1 && seesPurchases(employee) ? employee : mainManagerOf(buyer))
}

/** Gives the seller a notice of what they can do with an order now. */
export const tellSeller = (order: Readonly<StoredQuickOrder>, title: string, words: string) =>
  askSeller(order, title, words, '/pages/mgr/quick-trade/order/quick-order-detail')

/** Gives the buyer a notice of what the seller has done: the colleague who has asked for it, while they may still see it. */
export function answerBuyer(order: Readonly<StoredQuickOrder>, title: string, words: string, askedBy = '') {
  const { quickOrderCode, buyerType } = order
  const asker = employees.get(askedBy)
  const mayRead = asker?.state === 1 && mayIn(asker, business.purchase, 302, 303)
  const reader = mayRead ? asEmployee(asker) : buyerOf(order)
  const page = quickOrderPage(quickOrderCode, buyerType === 1 ? 'person' : 'purchaser', reader.orgCode)
  notify(reader, {
    title,
    content: `订单${quickOrderCode}：${words}`,
    page,
  })
}
