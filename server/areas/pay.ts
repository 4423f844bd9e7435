import type { PayCalls } from '@contract/pay'
import type { Handlers } from '../call'
import { channelName, paymentWith, reportPayment } from '../records/trade/money/payment'

export const pay: Handlers<PayCalls> = {
  'pay/getPayment'({ ask }) {
    const { payMoney, payChannelId } = paymentWith(ask.orderPaySign)
    return { payMoney, channelName: channelName(payChannelId) }
  },
  'pay/report'({ ask }) {
    reportPayment(paymentWith(ask.orderPaySign), ask.late ? 'late' : 'usual')
  },
}
