import { payChannel, paysInApp, type PayChannel, type PaySign } from '@contract/pay'
import { paymentPage } from '@rules/pages'
import { refuse } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'

interface PayReqParam {
  /** Leads to the page that asks whether the money has come. */
  paySuccessFunc: (sign: PaySign) => unknown
  /** The person has left without paying, or the provider has refused. */
  payFailFunc?: (sign: PaySign) => unknown
}

/** How a payment has ended, as the provider tells the page that asked for it. */
export interface PaymentEnd {
  sign: PaySign
  paid: boolean
}

const askWhetherPaid = [
  '是否支付完成?',
  '如您已支付请点击支付完成,未支付请点未支付,付款成功后不要重复支付,如遇到问题请联系客服',
] as const

const inOtherApp: number[] = [payChannel.alipayApp, payChannel.wechatMini]
export const paysOnline = (id: number) => paysInApp(id) || inOtherApp.includes(id)

const accountOf = ({ offlinePayConf: to }: PaySign) =>
  [
    `收款银行:${to!.bankName}`,
    `支行:${to!.bankSubbranchName}`,
    `帐户名:${to!.bankAccountName}`,
    `银行帐号:${to!.bankAccountNo}`,
    `备注付款码:${to!.offlinePayCode}`,
    `有效时间:${to!.expireDate}前付款`,
    `说明:${to!.payDesc}`,
  ].join('\n')

/** Has payments made that the server signs. The page learns how each has ended, after a reload too. */
export function usePayment({ paySuccessFunc, payFailFunc = () => toast('取消支付') }: PayReqParam) {
  const { expose, navigateTo, showModal } = usePage()

  /** What happens in another app, or at a bank, only the person knows. */
  const ask = (sign: PaySign, [title, content]: readonly [string, string]) =>
    showModal({
      title,
      content,
      showCancelButton: true,
      confirmText: '支付完成',
      cancelText: '未支付',
      confirm: () => paySuccessFunc(sign),
    })

  expose({
    paymentEnded({ sign, paid }: PaymentEnd) {
      if (paid) return paySuccessFunc(sign)
      const byOtherApp = sign.alipayMiniPayParam || sign.wechatMiniPayParam
      return byOtherApp ? ask(sign, askWhetherPaid) : payFailFunc(sign)
    },
  })

  /** The payment is made in the app itself. */
  const payInApp = (sign: PaySign) => navigateTo(paymentPage, sign)

  /** The payment is made as the channel demands that the person has chosen among those of the page. */
  async function onlinePayCall(
    channels: readonly PayChannel[],
    payChannelId: number | undefined,
    getPaySign: (payChannelId: number) => Promise<PaySign>,
  ) {
    const channel = channels.find((one) => one.payChannelId === payChannelId)
    if (!channel) throw refuse('未找到此支付渠道配置数据')
    const id = channel.payChannelId
    if (id !== payChannel.bank && !paysOnline(id)) throw refuse('app不支持的支付渠道')
    const sign = await getPaySign(id)
    if (id === payChannel.bank) return ask(sign, ['线下转帐收款帐号', accountOf(sign)])
    if (paysInApp(id)) return payInApp(sign)
    const otherApp = id === payChannel.alipayApp ? sign.alipayMiniPayParam : sign.wechatMiniPayParam?.path
    if (!otherApp)
      throw refuse(id === payChannel.alipayApp ? '未获取到支付宝支付地址' : '未获取到微信支付地址')
    return navigateTo(otherApp, sign)
  }

  return { $pay: { payInApp, onlinePayCall } }
}
