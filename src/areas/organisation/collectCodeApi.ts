import type { IdentityType } from '@contract/account'
import type { CollectCodeForm } from '@contract/organisation'
import { change, read } from '@/shell/http'

/** The application for a collecting code, of an organisation or of the person (an empty `orgCode`). */
export const collectCodeApi = (orgCode: string) => {
  const options = { orgCode }
  const applyType: IdentityType = orgCode ? 2 : 1
  return {
    getOpenAccountBaseInfo: () => read('bank/open-account-apply/getOpenAccountBaseInfo', {}, options),
    getApplyDetail: () => read('bank/open-account-apply/getApplyDetail', { applyType }, options),
    /** With an id it changes that application. */
    apply: (form: CollectCodeForm, applyId?: string) =>
      applyId
        ? change('bank/open-account-apply/updateOpenAccountApply', { ...form, applyType, applyId }, options)
        : change('bank/open-account-apply/addOpenAccountApply', { ...form, applyType }, options),
  }
}

/** What the bank's staff do with them. */
export const bankApplyApi = (orgCode: string) => {
  const options = { orgCode }
  return {
    queryApplyList: (state: number) => read('mgr/org/open-account-apply/queryApplyList', { state }, options),
    getApplyDetailById: (applyId: string) =>
      read('mgr/org/open-account-apply/getApplyDetailById', { applyId }, options),
    agree: (applyId: string) => change('mgr/org/open-account-apply/agree', { applyId }, options),
    refuse: (applyId: string, handleNote: string) =>
      change('mgr/org/open-account-apply/refuse', { applyId, handleNote }, options),
  }
}
