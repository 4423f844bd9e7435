import { $sqliteDbUtil } from '@/platform/database'
import { toast } from '@/platform/toast'
import { $localCache } from '@/shell/localCache'
import { $timDb } from './database/timDb'

// What people are told where the phone does not keep their chats.

const longer = { duration: 8000 }

/** In some private windows nothing lasts. */
let hasWarned = false
export function warnOnce() {
  if ($sqliteDbUtil.isLasting() || hasWarned || !isSecureContext) return
  hasWarned = true
  toast('此窗口不能保存文件，聊天记录在关闭后会消失', longer)
}

/** New messages come again at the first start that finds room. */
let hasToldFull = false
export function tellFull() {
  if (hasToldFull || !$sqliteDbUtil.isLasting()) return
  hasToldFull = true
  toast('手机存储空间不足，新消息无法保存，请清理后重新打开Vemo', longer)
}

/**
 * Browsers that run out of room clear the files of an app, and leave its small storage. That remembers which identities had
 * chats here.
 */
export async function noteChats(own: string, areHere: boolean) {
  const kept = () => $localCache.getKeptChats() || []
  if (areHere === kept().includes(own) || !$sqliteDbUtil.isLasting()) return
  if (!areHere && !(await $timDb.isEmpty(own))) return
  $localCache.saveKeptChats(areHere ? [...kept(), own] : kept().filter((id) => id !== own))
  if (!areHere) toast('聊天记录已被浏览器清除，正在恢复最近的消息', longer)
}
