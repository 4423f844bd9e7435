import { toast } from './toast'

/** Hands a number to the phone, which offers to call it. */
export const makePhoneCall = (number: string) => location.assign(`tel:${number.replace(/[^\d+]/g, '')}`)

/** Copies a text as if the person had marked it. */
function copyMarked(text: string) {
  const mark = document.createElement('pre')
  mark.textContent = text
  document.body.append(mark)
  getSelection()!.selectAllChildren(mark)
  const copied = document.execCommand('copy')
  mark.remove()
  return copied
}

/** Puts a text on the clipboard, which browsers give to HTTPS pages only. */
export async function copyText(text: string) {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    if (!copyMarked(text)) return toast('复制失败')
  }
  toast('复制成功')
}
