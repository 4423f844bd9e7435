import type { PayCalls } from '@contract/pay'
import type { Handlers } from '../call'
import { reportPayment } from '../records/trade/payment'

export const pay: Handlers<PayCalls> = {
  'pay/report'({ ask }) {
    reportPayment(ask.orderPaySign)
  },
}
