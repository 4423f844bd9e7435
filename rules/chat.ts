/** In characters. */
export const longestText = 5000

/** For how many seconds after it was sent a message can be taken back. */
export const revocable = 120

const names = new Map([
  ['image', '[图片]'],
  ['audio', '[语音]'],
  ['video', '[视频]'],
  ['goods', '[商品消息]'],
  ['order', '[订单消息]'],
  ['quickOrder', '[商品交易消息]'],
  ['goodsPreselection', '[商品预购消息]'],
])

/** A message in one line. Cards have their kind as `data`. */
export function previewOf(type: string, payload: object) {
  const { text = '', data = '', fileName = '' } = payload as Record<string, string>
  if (type === 'text') return text.slice(0, 100)
  if (type === 'custom') return names.get(data) ?? '[卡片消息]'
  return type === 'file' ? `[文件]${fileName}` : (names.get(type) ?? '')
}
