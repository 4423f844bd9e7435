import type { ApiReply } from '@contract/calls'
import { toast } from '@/platform/toast'
import { $account } from '@/shell/account'

/**
 * Waits for a change of the own account and reads the account again, so that every page shows it. Tells whether the
 * server took it; what it says otherwise is shown.
 */
export async function saved(change: Promise<ApiReply>) {
  const { code, msg } = await change.catch(() => ({ code: -1, msg: '保存失败，请检查网络' }))
  if (code === 1) await $account.getAccountBase()
  else toast(msg)
  return code === 1
}
