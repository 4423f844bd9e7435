import { change } from '@/shell/http'

/** Cancelling the own account. Each call gives the whole reply. */
export const accountCancelApi = {
  checkCancelItem: () => change('user-account-cancel/checkCancelItem', {}),
  getPhoneSms: () => change('validate/getUserAccountCancelPhoneSms', {}),
  checkPhoneSms: (code: string) => change('validate/checkUserAccountCancelPhoneSms', { code }),
  applyCancelAccount: () => change('user-account-cancel/applyCancelAccount', {}),
  getAccountCancelDetail: () => change('user-account-cancel/getAccountCancelDetail', {}),
  cancelApply: () => change('user-account-cancel/cancelApply', {}),
}
