import type { EmployeeApply } from '@contract/members'
import { withQuery } from '@rules/addresses'
import { staffName } from '@rules/names'
import { noMoreOrganisations } from '@rules/organisation'
import { memberPage } from '@rules/pages'
import { now, timeText } from '../../clock'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { asEmployee, personal } from '../identity/identity'
import { notify, notifyAnswer } from '../identity/notice'
import {
  employees,
  findEmployee,
  isManager,
  isMember,
  managersOf,
  type Employee,
} from '../organisation/employee'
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

const applies = collection<Apply, typeof blank>('employeeApply', 'employeeApplyId', blank)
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

/** Whether a person waits to be taken into an organisation. */
export const hasAsked = (userAccountNo: string, orgCode: string) =>
  applies.find({ userAccountNo, orgCode, state: 0 }) !== undefined

/** Tells the organisation's managers of a request that is new or over, and who has made it. */
function tellOfApply({ orgCode, userAccountNo }: Pick<Apply, 'orgCode' | 'userAccountNo'>) {
  appliesChanged(orgCode)
  tellChange('organisation', orgCode, [userAccountNo])
}

/** Asks to be taken into an organisation; its managers are told. Who has asked already waits on. */
export function askToJoin(userAccountNo: string, orgCode: string, how: Partial<typeof blank> = {}) {
  if (!organisations.get(orgCode)) throw refuse('该组织不存在')
  if (isMember(userAccountNo, orgCode))
    throw refuse(
      findEmployee(userAccountNo, orgCode) ? '您已加入该组织' : '您已被该组织停职，请联系组织管理员',
    )
  if (hasEnough(userAccountNo)) throw refuse('您加入的组织已达上限')
  if (hasAsked(userAccountNo, orgCode)) return
  tellOfApply(applies.add({ ...pending({ userAccountNo, orgCode }), ...how }))
  const page = withQuery('/pages/mgr/org/org-structure/employee-manage/apply/apply-list', { orgCode })
  for (const manager of managersOf(orgCode))
    notify(asEmployee(manager), {
      title: '新的加入申请',
      content: `${accounts.get(userAccountNo)!.nickName}申请加入您的组织，请及时处理。`,
      page,
      together: { id: userAccountNo, content: '人申请加入您的组织，请及时处理。', page },
    })
}

/** The requests of people, the newest first: those that wait for an answer, however old, and the latest others. */
export function appliesOf(orgCode: string): EmployeeApply[] {
  const waiting = applies.newest({ orgCode, state: 0 }, 500)
  const answered = applies.newest(
    [
      { orgCode, state: 1 },
      { orgCode, state: -1 },
    ],
    500,
  )
  return [...waiting, ...answered]
    .sort((a, b) => b.createTime - a.createTime)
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
}

/** A request to the organisation; refuses every other. */
export function applyOf(orgCode: string, employeeApplyId: string) {
  const apply = applies.get(employeeApplyId)
  if (apply?.orgCode !== orgCode) throw refuse('该申请不存在')
  return apply
}

export function removeApply(apply: Readonly<Apply>) {
  applies.remove(apply.employeeApplyId)
  tellOfApply(apply)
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
}

export function answerApply(apply: Readonly<Apply>, agreed: boolean) {
  const { employeeApplyId, userAccountNo, orgCode, state } = apply
  if (state !== 0) throw refuse('该申请已处理')
  if (agreed) {
    takeIn(apply)
    appliesChanged(orgCode)
  } else tellOfApply(applies.change(employeeApplyId, { state: -1, handleTime: now() }))
  const { orgName } = organisations.get(orgCode)!
  notify(personal(accounts.get(userAccountNo)!), {
    title: agreed ? '加入申请已通过' : '加入申请未通过',
    content: agreed
      ? `您已加入${orgName}，可以在首页右上角切换到它的身份。`
      : `${orgName}没有同意您的加入申请。`,
    page: withQuery('/pages/open/org/org-info', { orgCode }),
  })
}

/** Asks a person to join; a notice leads them to the answer. */
export function invite(inviter: Readonly<Employee>, userAccountNo: string) {
  const { orgCode, orgEmployeeNo } = inviter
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
    content: `${staffName(inviter)}邀请您加入${organisations.get(orgCode)!.orgName}。`,
    page: withQuery('/pages/open/org/join/invite-employee', { applyId: employeeApplyId }),
  })
}

/** An invitation waits for an answer for a week, and for as long as who sent it may invite. */
export function isExpired({ state, createTime, inviteEmpNo }: Readonly<Apply>) {
  const inviter = employees.get(inviteEmpNo)!
  return state === 0 && (createTime + week <= now() || inviter.state !== 1 || !isManager(inviter))
}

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
  const { employeeApplyId, userAccountNo, orgCode, inviteEmpNo } = invitation
  if (agreed && hasEnough(userAccountNo)) throw refuse(noMoreOrganisations)
  if (agreed) takeIn(invitation)
  else invitations.change(employeeApplyId, { state: -1, handleTime: now() })
  appliesChanged(orgCode)
  tellChange('member', undefined, [userAccountNo])
  notifyAnswer(
    asEmployee(employees.get(inviteEmpNo)!),
    personal(accounts.get(userAccountNo)!),
    agreed ? '加入邀请已接受' : '加入邀请被拒绝',
    agreed ? '已加入您的组织。' : '没有接受您的加入邀请。',
    // Where the new member is given a position and a business.
    agreed ? memberPage(findEmployee(userAccountNo, orgCode)!.orgEmployeeNo, orgCode) : undefined,
  )
}
