import { $account } from '@/shell/account'

/** Waits for a change of the own account, and for the account as it is then, so that every page shows it. */
export async function saved(change: Promise<unknown>) {
  await change
  await $account.getAccountBase()
}
