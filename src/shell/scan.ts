import { withQuery } from '@rules/addresses'
import { navigateTo } from '@/platform/pages/stack'
import { toast } from '@/platform/toast'
import { $actionEvent } from './actionEvent'
import { replyTo } from './http'

const marker = 'qrcode='
const invitationSeconds = 5 * 3600

export const scan = {
  /** Opens the scanner, which hands on the text that it reads. */
  scanQRcode: () => navigateTo('/pages/components/scan'),

  /** Has the server say what a scanned text stands for, and does that. `unknown` is told when it stands for nothing. */
  async recieveQrcode(text: string, unknown?: string) {
    const at = text.indexOf(marker)
    const qrcode = at < 0 ? text : text.slice(at + marker.length)
    try {
      const { code, data } = await replyTo('qrcode/recieveQrcode', { qrcode })
      if (code === 1) $actionEvent.action(data)
      else toast(unknown ?? `二维码扫描结果:${qrcode}`)
    } catch (error) {
      console.warn('no answer to a scanned code', error)
    }
  },

  /** Joins an organisation by an invitation; `createTime` is in milliseconds. */
  addOrg({ orgCode, createTime }: { orgCode: string; createTime: number | string }) {
    const age = Math.floor((Date.now() - Number(createTime)) / 1000)
    if (age > invitationSeconds) toast('二维码已过期')
    else navigateTo(withQuery('/pages/open/org/join/join-apply', { orgCode }))
  },
}
