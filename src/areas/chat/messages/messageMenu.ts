import { revocable } from '@rules/chat'
import type { ChatMessage } from '@/store/chatRecords'

export type MenuAction = 'copy' | 'revork' | 'forward' | 'delete'

const canForward = ({ type, cloudCustomData }: ChatMessage) =>
  type === 'text' ||
  type === 'image' ||
  type === 'video' ||
  (type === 'custom' && cloudCustomData && cloudCustomData.customerMsgType === 'goods')

/** Of what this version does not know it can only say so. */
export const hasMenu = ({ type }: ChatMessage) =>
  ['text', 'audio', 'image', 'video', 'file', 'custom'].includes(type)

/** What the menu of a message offers. `now` is in Unix seconds, by the service's clock. */
export function menuOf(message: ChatMessage, now: number): { title: string; funcName: MenuAction }[] {
  const { type, flow, status, time } = message
  return [
    type === 'text' && { title: '复制', funcName: 'copy' as const },
    flow === 'out' &&
      status === 'success' &&
      now < time + revocable && { title: '撤回', funcName: 'revork' as const },
    canForward(message) && { title: '转发', funcName: 'forward' as const },
    { title: '删除', funcName: 'delete' as const },
  ].filter((entry) => !!entry)
}
