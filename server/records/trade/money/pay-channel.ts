import { payChannel, type PayChannel } from '@contract/pay'
import { company } from '@rules/company'
import { $decimalMath } from '@rules/money'

const [wechat, alipay, bank] = ['wx_logo01.png', 'zfb_logo01.png', 'bank.svg'].map(
  (file) => `/static/icon/${file}`,
) as [string, string, string]
export const payChannels: PayChannel[] = [
  { payChannelId: payChannel.wechat, channelName: '微信支付', iconUrl: wechat },
  { payChannelId: payChannel.alipay, channelName: '支付宝', iconUrl: alipay },
  { payChannelId: payChannel.alipayApp, channelName: '支付宝App支付', iconUrl: alipay },
  { payChannelId: payChannel.wechatMini, channelName: '微信小程序支付', iconUrl: wechat },
  { payChannelId: payChannel.bank, channelName: '银行转账', iconUrl: bank },
]
/** For quick trade also straight to the seller, which the two tell each other about. */
export const quickPayChannels = [
  ...payChannels,
  { payChannelId: payChannel.seller, channelName: '转账给商家', iconUrl: bank },
]
export const channelName = (id: number) =>
  payChannels.find(({ payChannelId }) => payChannelId === id)!.channelName

const feeRate = $decimalMath.multiply(company.feePercent, 0.01)
/** What a payment costs the seller. */
export const channelFee = (money: number) =>
  $decimalMath.round($decimalMath.multiply(money, feeRate), 2).toNumber()
