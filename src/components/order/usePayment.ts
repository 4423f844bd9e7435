import type { PaySign } from '@contract/pay'
import { withQuery } from '@rules/addresses'
import { usePage } from '@/components/page/usePage'
import { topPage } from '@/platform/pages/stack'

const paymentPage = '/pages/components/payment'

/** Has the phone make a payment that the server has signed. Gives false when the person has left without paying. */
export function usePayment() {
  const { expose, navigateTo } = usePage()
  let end: (paid: boolean) => void = () => {}
  expose({ paymentEnded: (paid: boolean) => end(paid) })

  return ({ orderPaySign }: PaySign, money: number) =>
    new Promise<boolean>((resolve) => {
      end = resolve
      navigateTo(withQuery(paymentPage, { orderPaySign, money })).then(() => {
        if (topPage()?.path !== paymentPage) resolve(false)
      })
    })
}
