import { lastPart } from '@rules/addresses'
import { toast } from '@/platform/toast'

const maxTitle = 35

/** Offers something to the other apps of the phone, a WeChat chat among them. */
async function offer(data: ShareData) {
  if (!navigator.canShare?.(data)) return toast('当前浏览器不支持分享')
  await navigator.share(data).catch((error) => {
    const goneBack = error instanceof DOMException && error.name === 'AbortError'
    if (!goneBack) throw error
  })
}

export const share = {
  /** Shares a card. Of the mini program a browser can only pass on the page for those who don't have it. */
  wxShareMiniToChat(
    title: string,
    _imageUrl: string,
    _id: string,
    _path: string,
    _type: string | number,
    webUrl: string,
  ) {
    const short = title.length > maxTitle ? `${title.slice(0, maxTitle)}...` : title
    offer({ title: short, url: webUrl }).catch((error) => console.warn('could not share a card', error))
  },

  async wxShareImgToChat(imageUrl: string) {
    try {
      const reply = await fetch(imageUrl)
      const picture = await reply.blob()
      if (!reply.ok || !picture.type.startsWith('image/')) throw new Error('no picture')
      const name = lastPart(new URL(imageUrl, location.href).pathname)
      await offer({ files: [new File([picture], name, { type: picture.type })] })
    } catch {
      toast('分享失败')
    }
  },
}
