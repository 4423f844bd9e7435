import type { ChatMessage } from '@/store/chatRecords'

export interface ForwardPreview {
  text?: string
  /** The small picture of what is sent, on the phone. */
  picture?: string
  isFilm?: boolean
}

/** What the person sees of the messages that are to be forwarded. `first` is read for one message only. */
export function forwardPreview(count: number, first?: ChatMessage): ForwardPreview {
  if (count > 1) return { text: `[逐条转发] 共${count}条信息` }
  if (!first) return {}
  const { type, cloudCustomData: data } = first
  if (type === 'text') return { text: first.payload.text }
  if (type === 'image' || type === 'video') return { picture: data.thumbPath, isFilm: type === 'video' }
  if (type === 'custom' && data && data.customerMsgType === 'goods')
    return { text: `分享商城商品:${data.goodsName}` }
  return unsupported
}

export const unsupported: ForwardPreview = { text: '不支持此消息转发/分享' }
