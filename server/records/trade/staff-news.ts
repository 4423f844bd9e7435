import { asEmployee } from '../identity/identity'
import { notify } from '../identity/notice'
import type { Employee } from '../organisation/employee'

export interface StaffNews {
  orderCode: string
  title: string
  /** What the buyer has done, or wants. */
  words: string
  /** What several of them ask of staff. */
  todo?: string
  /** Where the order is seen, or the request; and where all of them are. */
  page: string
  /** Missing where each has to be judged by itself: then each has a notice of its own. */
  list?: string
}

/** Gives staff a notice of what the buyer of an order has done; of several orders, until they look, in one. */
export function tellStaff(
  staff: readonly Readonly<Employee>[],
  { orderCode, title, words, todo = '请尽快处理', page, list }: StaffNews,
) {
  for (const employee of staff)
    notify(asEmployee(employee), {
      title,
      content: `订单${orderCode}的买家${words}。`,
      page,
      together: list ? { id: orderCode, content: `个订单的${title}，${todo}。`, page: list } : undefined,
    })
}
