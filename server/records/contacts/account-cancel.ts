import type { CancelItem } from '@contract/personal'
import { withQuery } from '@rules/addresses'
import { now, timeText } from '../../clock'
import { collection, eachAlone, schema } from '../../database'
import { refuse } from '../../refuse'
import { accounts, changeAccount, erase } from '../account/account'
import { realAuths } from '../account/real-auth'
import { employeesOf } from '../organisation/employee'
import { withdrawApplies } from '../applying/employee-apply'
import { cancelApply, orgAppliesOf } from '../applying/org-apply'
import { personal } from '../identity/identity'
import { notify } from '../identity/notice'
import { leaveAll } from './leaving'

/** An account that ends unless the person changes their mind. */
interface AccountCancel {
  userAccountNo: string
  endsAt: number
}

const coolingOff = 7 * 24 * 3600

const accountCancels = collection<AccountCancel>('accountCancel', 'userAccountNo')
schema("CREATE INDEX IF NOT EXISTS accountCancelEndsAt ON accountCancel (body ->> 'endsAt')")

const runsOrganisation = (userAccountNo: string) =>
  employeesOf(userAccountNo).some(({ mainManager }) => mainManager === 1)

/** Whether something that somebody has begun needs them to the end; told by the rooms that know of it. */
const unfinished: [what: string, tab: string, has: (userAccountNo: string) => boolean][] = []
export const keepsAccounts = (...one: (typeof unfinished)[number]) => void unfinished.push(one)

const leadsTo = (actionContent: string, actionType: 'navigateTo' | 'switchTab' = 'navigateTo') => ({
  actionEvent: { actionType, actionContent },
})

/** What must be settled before an account can be cancelled. */
export function cancelItems(userAccountNo: string): CancelItem[] {
  const applies = orgAppliesOf(userAccountNo).find((apply) => apply.state === 0)
  return [
    {
      name: '不是任何企业/组织的主管理员',
      complete: runsOrganisation(userAccountNo) ? 0 : 1,
      ...leadsTo('/pages/mgr/personal/help/admin/change-admin'),
    },
    {
      name: '没有审核中的企业/组织认证申请',
      complete: applies ? 0 : 1,
      ...leadsTo(withQuery('/pages/open/org/apply/org-apply-detail', { orgApplyNo: applies?.orgApplyNo })),
    },
    ...unfinished.map(([what, page, has]) => ({
      name: `没有${what}`,
      complete: has(userAccountNo) ? 0 : 1,
      ...leadsTo(page, 'switchTab'),
    })),
  ]
}

export function applyCancel(userAccountNo: string) {
  accountCancels.add({ userAccountNo, endsAt: now() + coolingOff })
  changeAccount(userAccountNo, { cancelState: 1 })
}

export function cancelOf(userAccountNo: string) {
  const cancel = accountCancels.get(userAccountNo)
  if (!cancel) throw refuse('没有进行中的注销申请')
  return { excuteBetween: timeText(cancel.endsAt) }
}

export function withdrawCancel(userAccountNo: string) {
  accountCancels.remove(userAccountNo)
  changeAccount(userAccountNo, { cancelState: 0 })
}

/** What somebody has begun since they applied, and nobody else could go on with; empty where there is nothing. */
function reasonToStay(userAccountNo: string) {
  if (runsOrganisation(userAccountNo)) return '您是企业/组织的主管理员'
  const [what] = unfinished.find(([, , has]) => has(userAccountNo)) ?? []
  return what ? `您有${what}` : ''
}

function keepAccount(userAccountNo: string, why: string) {
  withdrawCancel(userAccountNo)
  notify(personal(accounts.get(userAccountNo)!), {
    title: '账号未能注销',
    content: `${why}，注销申请已取消。`,
  })
}

/** Ends the accounts whose time has come. */
export function endCancelledAccounts() {
  eachAlone(accountCancels.select("WHERE body ->> 'endsAt' <= ?", now()), ({ userAccountNo }) => {
    const why = reasonToStay(userAccountNo)
    if (why) return keepAccount(userAccountNo, why)
    accountCancels.remove(userAccountNo)
    for (const { orgApplyNo } of orgAppliesOf(userAccountNo)) cancelApply(userAccountNo, orgApplyNo)
    withdrawApplies(userAccountNo)
    realAuths.remove(userAccountNo)
    leaveAll(userAccountNo)
    erase(userAccountNo)
  })
}
