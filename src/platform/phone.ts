import { toast } from './toast'

/** Hands a number to the phone, which offers to call it. */
export const makePhoneCall = (number: string) => location.assign(`tel:${number.replace(/[^\d+]/g, '')}`)

/** Puts a text on the clipboard, which browsers give to HTTPS pages only. */
export async function copyText(text: string) {
  try {
    await navigator.clipboard.writeText(text)
    toast('复制成功')
  } catch {
    toast('复制失败')
  }
}
