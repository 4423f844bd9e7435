import type { Path } from '@contract/index'
import { refuse, withoutAnswer, withPrefix } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'
import type { OrderButton } from './order'

/** What can be done with an order while the server sets its flag. A way on is `main`, perhaps only for a while. */
interface Possible<Order> {
  label: string
  flag: keyof Order
  main?: boolean | ((order: Order) => boolean)
}

/** It leads to a page. */
interface Way<Order> extends Possible<Order> {
  page: (order: Order) => string
}

/** The page below takes the order, by the method of this name. */
interface Choice<Order> extends Possible<Order> {
  handTo: 'sendOrderCustomMessage' | 'sendQuickOrderCustomMessage'
}

/** It changes the order, once the person has confirmed. */
interface Change<Order, Call extends Path> extends Possible<Order> {
  call: Call
  title: string
  text?: (order: Order) => string
  /** It turns down what the other side asks, who is to read why. */
  refuses?: boolean
  done: string
  /** Stands before what the server says when it refuses. */
  failed: string
  /** What is said when no answer comes, if not what every change says. */
  noAnswer?: string
}

/** `Call` names the calls that change this kind of order. */
export type Deed<Order, Call extends Path> = Way<Order> | Choice<Order> | Change<Order, Call>

interface Acting<Order, Call extends Path> {
  /** Sends a call about the order, as the one who looks at it. */
  send: (call: Call, order: Order, why: string) => Promise<unknown>
  /** Reads the order anew wherever it is shown. */
  changed: (order: Order) => unknown
}

const refusal = {
  asks: { placeholder: '请填写您拒绝的理由', maxlength: 100 },
  cancelText: '再想想',
  confirmText: '确定拒绝',
}

/** Gives the buttons of an order, in the order of its deeds; one at most is red. */
export function useDeeds<Order extends object, Call extends Path>({ send, changed }: Acting<Order, Call>) {
  const { navigateTo, backWith, showModal } = usePage()

  const ask = (order: Order, { title, text, refuses, call, ...told }: Change<Order, Call>) =>
    showModal({
      title,
      content: text?.(order),
      showCancelButton: true,
      // Beside "取消订单", the usual "取消" could mean either.
      ...(title.includes('取消') && { cancelText: '再想想' }),
      ...(refuses && refusal),
      async confirm(close, why) {
        if (refuses && !why) throw refuse('请填写拒绝原因')
        await send(call, order, why)
          .catch(withPrefix(told.failed))
          .catch(told.noAnswer ? withoutAnswer(told.noAnswer) : undefined)
          // After a refusal too: its button may be gone.
          .finally(() => void changed(order))
        close()
        toast(told.done)
      },
    })

  function run(order: Order, deed: Deed<Order, Call>) {
    if ('page' in deed) return navigateTo(deed.page(order))
    return 'handTo' in deed ? backWith(deed.handTo, order) : ask(order, deed)
  }

  return (order: Order, deeds: readonly Deed<Order, Call>[]): OrderButton[] => {
    const possible = deeds.filter(({ flag }) => order[flag])
    const next = possible.findLast(({ main }) => (typeof main === 'function' ? main(order) : main))
    return possible.map((deed) => ({
      label: deed.label,
      main: deed === next,
      run: () => run(order, deed),
    }))
  }
}
