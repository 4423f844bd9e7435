import type { Path } from '@contract/index'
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
interface Change<Order, Call extends Path> extends Possible<Order> {
  call: Call
  title: string
  text: (order: Order) => string
  done: string
  /** Stands before what the server says when it refuses. */
  failed: string
}

/** `Call` names the calls that change this kind of order. */
export type Deed<Order, Call extends Path> = Way<Order> | Act<Order> | Change<Order, Call>

interface Acting<Order, Call extends Path> {
  /** Sends a call about the order, as the one who looks at it. */
  send: (call: Call, order: Order) => Promise<unknown>
  /** Reads the order anew wherever it is shown. */
  changed: (order: Order) => unknown
}

/** Gives the buttons of an order, in the order of its deeds; one at most is red. */
export function useDeeds<Order, Call extends Path>({ send, changed }: Acting<Order, Call>) {
  const { navigateTo, showModal } = usePage()

  const ask = (order: Order, { title, text, call, done, failed }: Change<Order, Call>) =>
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

  function run(order: Order, deed: Deed<Order, Call>) {
    if ('page' in deed) return navigateTo(deed.page(order))
    return 'run' in deed ? deed.run(order) : ask(order, deed)
  }

  return (order: Order, deeds: readonly Deed<Order, Call>[]): OrderButton[] => {
    const possible = deeds.filter(({ flag }) => order[flag])
    const next = possible.findLast(({ main }) => main)
    return possible.map((deed) => ({
      label: deed.label,
      main: deed === next,
      run: () => run(order, deed),
    }))
  }
}
