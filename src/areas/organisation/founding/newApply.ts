import type { OrgApplyDetail } from '@contract/organisation'
import { blankApply } from '@rules/organisation'

/** An application that nobody has sent yet. */
export const newApply = (): OrgApplyDetail => ({
  ...blankApply,
  orgApplyNo: '',
  state: -100,
  stateDesc: '',
  orgName: '',
  openBankName: '兴业银行',
})
