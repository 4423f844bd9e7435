import { refuse } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'
import { CallFailure } from '@/shell/post'
import type { OrderButton } from './order'

/** What can be done with an order while the server sets its flag. A way on is `main`. */
interface Possible<Order> {
  label: string
  flag: keyof Order
  main?: boolean
}

/** It leads to a page. */
interface Way<Order> extends Possible<Order> {
  page: (order: Order) => string
}

/** It is done at once, by the page. */
interface Act<Order> extends Possible<Order> {
  run: (order: Order) => unknown
}

/** It changes the order, once the person has confirmed. */
interface Change<Order> extends Possible<Order> {
  /** The server's call. */
  call: string
  title: string
  text: (order: Order) => string
  done: string
  /** Stands before what the server says when it refuses. */
  failed: string
}

export type Deed<Order> = Way<Order> | Act<Order> | Change<Order>

export interface Acting<Order> {
  /** Sends a call about the order, as the one who looks at it. */
  send: (call: string, order: Order) => Promise<unknown>
  /** Reads the order anew wherever it is shown. */
  changed: (order: Order) => unknown
}

/** Gives the buttons of an order, in the order of its deeds; one at most is red. */
export function useDeeds<Order>({ send, changed }: Acting<Order>) {
  const { navigateTo, showModal } = usePage()

  const ask = (order: Order, { title, text, call, done, failed }: Change<Order>) =>
    showModal({
      title,
      content: text(order),
      showCancelButton: true,
      async confirm(close) {
        await send(call, order).catch((error) => {
          throw error instanceof CallFailure && error.code ? refuse(failed + error.msg) : error
        })
        close()
        toast(done)
        changed(order)
      },
    })

  function run(order: Order, deed: Deed<Order>) {
    if ('page' in deed) return navigateTo(deed.page(order))
    return 'run' in deed ? deed.run(order) : ask(order, deed)
  }

  return (order: Order, deeds: readonly Deed<Order>[]): OrderButton[] => {
    const possible = deeds.filter(({ flag }) => order[flag])
    const next = possible.findLast(({ main }) => main)
    return possible.map((deed) => ({
      label: deed.label,
      main: deed === next,
      run: () => run(order, deed),
    }))
  }
}
