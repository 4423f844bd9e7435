import { $bizInfo } from '@/areas/im/bizInfo'
import { $account } from '@/shell/account'
import { useAppData } from '@/store/appData'

/** Waits for a change of the own account, and for the account as it is then, so that every page shows it. */
export async function saved(change: Promise<unknown>) {
  await change
  const { accountInfo: before } = useAppData()
  await $account.getAccountBase()
  const { nickName, userLogo, imUserId } = useAppData().accountInfo
  // Chats show the person too.
  if (imUserId && (nickName !== before.nickName || userLogo !== before.userLogo))
    void $bizInfo.getUserProfileLast([imUserId])
}
