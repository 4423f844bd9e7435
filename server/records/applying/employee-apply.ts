import type { EmployeeApply } from '@contract/members'
import { withQuery } from '@rules/addresses'
import { now, timeText } from '../../clock'
import { collection } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { personal } from '../identity/identity'
import { notify } from '../identity/notice'
import { isMember, type Employee } from '../organisation/employee'
import { organisations } from '../organisation/organisation'
import { appliesChanged, hasEnough, join } from './membership'

/** A person's request to join an organisation, or the organisation's request that they do. */
interface Apply {
  employeeApplyId: string
  orgCode: string
  userAccountNo: string
  /** The employee who invited the person; empty where nobody did. */
  inviteEmpNo: string
  /** How the person came to the organisation, as its codes and pages say. */
  applyType: string
  createTime: number
  handleTime: number
  /** 0 pending, 1 passed, -1 ignored or refused. */
  state: 0 | 1 | -1
}

const blank = { inviteEmpNo: '', applyType: '' }

const applies = collection<Apply>('employeeApply', 'employeeApplyId', blank)
const invitations = collection<Apply>('employeeInvitation', 'employeeApplyId')

const week = 7 * 24 * 3600

export const countPending = (orgCode: string) => applies.count({ orgCode, state: 0 })

const pending = (fields: Pick<Apply, 'orgCode' | 'userAccountNo'>) => ({
  ...blank,
  employeeApplyId: newNo(),
  createTime: now(),
  handleTime: 0,
  state: 0 as const,
  ...fields,
})

/** Asks to be taken into an organisation; its managers are told. Who has asked already waits on. */
export function askToJoin(userAccountNo: string, orgCode: string, how: Partial<typeof blank> = {}) {
  if (!organisations.get(orgCode)) throw refuse('该组织不存在')
  if (isMember(userAccountNo, orgCode)) throw refuse('您已加入该组织')
  if (hasEnough(userAccountNo)) throw refuse('您加入的组织已达上限')
  if (applies.find({ userAccountNo, orgCode, state: 0 })) return
  applies.add({ ...pending({ userAccountNo, orgCode }), ...how })
  appliesChanged(orgCode)
}

/** The requests of people, the newest first. */
export const appliesOf = (orgCode: string): EmployeeApply[] =>
  applies
    .filter({ orgCode })
    .reverse()
    .map(({ employeeApplyId, userAccountNo, createTime, handleTime, state }) => {
      const { nickName, userLogo } = accounts.get(userAccountNo)!
      return {
        employeeApplyId,
        userAccountNo,
        nickName,
        userLogo,
        state,
        createTime: timeText(createTime),
        handleTime: handleTime ? timeText(handleTime) : '',
      }
    })

/** A request to the organisation; refuses every other. */
export function applyOf(orgCode: string, employeeApplyId: string) {
  const apply = applies.get(employeeApplyId)
  if (apply?.orgCode !== orgCode) throw refuse('该申请不存在')
  return apply
}

export function removeApply({ employeeApplyId, orgCode }: Readonly<Apply>) {
  applies.remove(employeeApplyId)
  appliesChanged(orgCode)
}

/** Takes back what a person has asked for and nobody has answered. */
export function withdrawApplies(userAccountNo: string) {
  for (const apply of applies.filter({ userAccountNo, state: 0 })) removeApply(apply)
}

/** Takes the person in; all that was asked between the two is settled by it. */
function takeIn({ userAccountNo, orgCode }: Readonly<Apply>) {
  join(userAccountNo, orgCode)
  for (const asked of [applies, invitations])
    for (const { employeeApplyId } of asked.filter({ userAccountNo, orgCode, state: 0 }))
      asked.change(employeeApplyId, { state: 1, handleTime: now() })
  appliesChanged(orgCode)
}

export function answerApply(apply: Readonly<Apply>, agreed: boolean) {
  if (apply.state !== 0) throw refuse('该申请已处理')
  if (agreed) return takeIn(apply)
  applies.change(apply.employeeApplyId, { state: -1, handleTime: now() })
  appliesChanged(apply.orgCode)
}

/** Asks a person to join; a notice leads them to the answer. */
export function invite({ orgCode, orgEmployeeNo, employeeName }: Readonly<Employee>, userAccountNo: string) {
  const account = accounts.get(userAccountNo)
  if (!account) throw refuse('该用户不存在')
  if (isMember(userAccountNo, orgCode)) throw refuse('该用户已加入该组织')
  if (hasEnough(userAccountNo)) throw refuse('该用户加入的组织已达上限')
  const { employeeApplyId } = invitations.add({
    ...pending({ userAccountNo, orgCode }),
    inviteEmpNo: orgEmployeeNo,
  })
  notify(personal(account), {
    title: '组织邀请',
    content: `${employeeName}邀请您加入${organisations.get(orgCode)!.orgName}。`,
    actionEvent: {
      actionType: 'navigateTo',
      actionContent: withQuery('/pages/open/org/join/invite-employee', { applyId: employeeApplyId }),
    },
  })
}

export const isExpired = ({ createTime }: Readonly<Apply>) => createTime + week <= now()

/** An invitation of the person; refuses every other. */
export function invitationOf(userAccountNo: string, employeeApplyId: string) {
  const invitation = invitations.get(employeeApplyId)
  if (invitation?.userAccountNo !== userAccountNo) throw refuse('该邀请不存在')
  return invitation
}

export function answerInvitation(invitation: Readonly<Apply>, agreed: boolean) {
  if (invitation.state === (agreed ? 1 : -1)) return
  if (invitation.state !== 0) throw refuse('该邀请已处理')
  if (isExpired(invitation)) throw refuse('该邀请已失效')
  if (agreed) takeIn(invitation)
  else invitations.change(invitation.employeeApplyId, { state: -1, handleTime: now() })
}
