import type { IdentityType } from '@contract/account'
import type { Seen } from '@contract/calls'
import type { CollectCodeApply, CollectCodeForm } from '@contract/organisation'
import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('codeApply')

/** The application for a collecting code, of an organisation or of the person (an empty `orgCode`). */
export const collectCodeApi = (orgCode: string) => {
  const options = { orgCode }
  const applyType: IdentityType = orgCode ? 2 : 1
  return {
    getOpenAccountBaseInfo: () => read('bank/open-account-apply/getOpenAccountBaseInfo', {}, options),
    getApplyDetail: () => read('bank/open-account-apply/getApplyDetail', { applyType }, options),
    /** With an id it changes that application, as the person has seen it. */
    apply: (form: CollectCodeForm & Seen, applyId?: string) =>
      applyId
        ? change('bank/open-account-apply/updateOpenAccountApply', { ...form, applyType, applyId }, options)
        : change('bank/open-account-apply/addOpenAccountApply', { ...form, applyType }, options),
  }
}

/** An application as the bank's staff have seen it. */
export type Judged = Pick<CollectCodeApply, 'openAccountApplyId' | 'seen'>

/** What the bank's staff do with them. */
export const bankApplyApi = (orgCode: string) => {
  const options = { orgCode }
  return {
    queryApplyList: (state: number, pageNo: number, pageSize: number) =>
      read('mgr/org/open-account-apply/queryApplyList', { state, pageNo, pageSize }, options),
    getApplyDetailById: (applyId: string) =>
      read('mgr/org/open-account-apply/getApplyDetailById', { applyId }, options),
    agree: ({ openAccountApplyId: applyId, seen }: Judged) =>
      changeOf('codeApply', applyId)('mgr/org/open-account-apply/agree', { applyId, seen }, options),
    refuse: ({ openAccountApplyId: applyId, seen }: Judged, handleNote: string) =>
      changeOf('codeApply', applyId)(
        'mgr/org/open-account-apply/refuse',
        { applyId, seen, handleNote },
        options,
      ),
  }
}
