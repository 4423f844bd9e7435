import type { PayCalls } from '@contract/pay'
import type { Handlers } from '../call'
import { paymentWith } from '../records/trade/money/payment'
import { reportPayment } from '../records/trade/money/payment-changes'
import { channelName } from '../records/trade/money/pay-channel'

export const pay: Handlers<PayCalls> = {
  'pay/getPayment'({ ask }) {
    const { payMoney, payChannelId } = paymentWith(ask.orderPaySign)
    return { payMoney, channelName: channelName(payChannelId) }
  },
  'pay/report'({ ask }) {
    reportPayment(paymentWith(ask.orderPaySign), ask.late ? 'late' : 'usual')
  },
}
