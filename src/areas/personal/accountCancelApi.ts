import { change, read, replyTo } from '@/shell/http'

/** Cancelling the own account. */
export const accountCancelApi = {
  checkCancelItem: () => read('user-account-cancel/checkCancelItem', {}),
  getPhoneSms: () => replyTo('validate/getUserAccountCancelPhoneSms', {}),
  checkPhoneSms: (code: string) => change('validate/checkUserAccountCancelPhoneSms', { code }),
  applyCancelAccount: () => change('user-account-cancel/applyCancelAccount', {}),
  getAccountCancelDetail: () => read('user-account-cancel/getAccountCancelDetail', {}),
  cancelApply: () => change('user-account-cancel/cancelApply', {}),
}
