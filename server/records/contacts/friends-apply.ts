import type { IdentityType } from '@contract/account'
import type { FriendsApply } from '@contract/contacts'
import { now, timeText } from '../../clock'
import { collection } from '../../database'
import { newNo } from '../../random'
import { command, tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { identityOf, ownerOf, type Identity } from '../identity/identity'
import { notifyAnswer } from '../identity/notice'
import { nameFor, profileOf } from '../identity/profile'
import { hindrance, serve } from './customer'
import { befriend } from './friend'

/** An application to become friends. */
interface StoredFriendsApply {
  friendsApplyId: string
  applyIdentyType: IdentityType
  applyIdentyCode: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
  note: string
  state: 0 | 1
  readState: 0 | 1
  addCustomer: 0 | 1
  addServiceProvider: 0 | 1
  time: number
}

const lifetime = 7 * 24 * 3600

export const friendsApplies = collection<StoredFriendsApply>('friendsApply', 'friendsApplyId')

const pendingBetween = (from: Identity, to: Identity) =>
  friendsApplies.filter({ applyIdentyCode: from.identyCode, targetIdentyCode: to.identyCode, state: 0 })

const isExpired = ({ state, time }: Readonly<StoredFriendsApply>) => state === 0 && time + lifetime < now()

export function applyAsFriend(
  from: Identity,
  to: Identity,
  note: string,
  fields: Partial<StoredFriendsApply> = {},
) {
  // A newer application takes the place of one that nobody has answered.
  for (const { friendsApplyId } of pendingBetween(from, to)) friendsApplies.remove(friendsApplyId)
  friendsApplies.add({
    friendsApplyId: newNo(),
    applyIdentyType: from.identyType,
    applyIdentyCode: from.identyCode,
    targetIdentyType: to.identyType,
    targetIdentyCode: to.identyCode,
    note,
    state: 0,
    readState: 0,
    addCustomer: 0,
    addServiceProvider: 0,
    time: now(),
    ...fields,
  })
  appliesChanged(to)
  tellChange('contact', undefined, [ownerOf(from)])
}

/** Tells all phones of the one who was asked. */
const appliesChanged = (to: Identity) =>
  command(ownerOf(to), 'refreshContacts', {
    types: ['REFRESH_IDENTY_CONTACTS_APPLY'],
    identyType: to.identyType,
    orgCode: to.orgCode,
  })

export function shown({ time, ...apply }: Readonly<StoredFriendsApply>): FriendsApply {
  const applicant = profileOf(apply.applyIdentyType, apply.applyIdentyCode)
  const target = profileOf(apply.targetIdentyType, apply.targetIdentyCode)
  const date = timeText(time)
  return {
    ...apply,
    applyName: nameFor(target, applicant),
    applyLogo: applicant.logo,
    applyOrgName: applicant.orgName,
    outsideState: applicant.outsideState,
    outsideEmployeeName: applicant.outsideName,
    targetName: nameFor(applicant, target),
    targetLogo: target.logo,
    targetOrgName: target.orgName,
    isExpiry: isExpired({ ...apply, time }) ? 1 : 0,
    createTime: date,
    applyDate: date,
  }
}

/** Newest first. Phones read them at each start, and those that still wait for an answer are a week old at most. */
const latest = (fields: Partial<StoredFriendsApply>) =>
  friendsApplies
    .newest(fields, 500)
    .sort((a, b) => b.time - a.time)
    .map(shown)

export const receivedApplies = ({ identyCode }: Identity) => latest({ targetIdentyCode: identyCode })
/** The sender doesn't learn whether they were read. */
export const sentApplies = ({ identyCode }: Identity): FriendsApply[] =>
  latest({ applyIdentyCode: identyCode }).map((apply) => ({ ...apply, readState: 0 }))

export function readApplies(identity: Identity) {
  const unread = friendsApplies.filter({ targetIdentyCode: identity.identyCode, readState: 0 })
  for (const { friendsApplyId } of unread) friendsApplies.change(friendsApplyId, { readState: 1 })
  if (unread.length) appliesChanged(identity)
}

/** Hands on to another employee what people have asked of this one as customers, but nobody's own request to themselves. */
export function passOnApplies(from: Identity, to: Identity) {
  const isOwn = ({ applyIdentyType, applyIdentyCode }: Readonly<StoredFriendsApply>) =>
    ownerOf(identityOf(applyIdentyType, applyIdentyCode)) === ownerOf(to)
  const waiting = friendsApplies
    .filter({ targetIdentyCode: from.identyCode, state: 0, addServiceProvider: 1 })
    .filter((apply) => !isExpired(apply) && !isOwn(apply))
  for (const { friendsApplyId } of waiting)
    friendsApplies.change(friendsApplyId, { targetIdentyCode: to.identyCode, readState: 0 })
  if (waiting.length) appliesChanged(to)
}

export function removeApply({
  friendsApplyId,
  targetIdentyType,
  targetIdentyCode,
}: Readonly<StoredFriendsApply>) {
  friendsApplies.remove(friendsApplyId)
  appliesChanged(identityOf(targetIdentyType, targetIdentyCode))
}

/** Two have become friends: what they had asked each other for is answered. Only the friendship has come of it. */
export function settleApplies(one: Identity, other: Identity) {
  for (const [from, to] of [
    [one, other],
    [other, one],
  ] as const) {
    const pending = pendingBetween(from, to)
    for (const { friendsApplyId } of pending)
      friendsApplies.change(friendsApplyId, {
        state: 1,
        readState: 1,
        addCustomer: 0,
        addServiceProvider: 0,
      })
    if (pending.length) appliesChanged(to)
  }
}

/** Makes friends of both. What else the applicant has asked for follows if it is still allowed. */
export function agreeToApply(apply: Readonly<StoredFriendsApply>, contactsGroupId: string) {
  if (apply.state === 1) return
  if (isExpired(apply)) throw refuse('该申请已过期')
  const applicant = identityOf(apply.applyIdentyType, apply.applyIdentyCode)
  const target = identityOf(apply.targetIdentyType, apply.targetIdentyCode)
  const addServiceProvider = apply.addServiceProvider && !hindrance(target, applicant) ? 1 : 0
  const addCustomer = apply.addCustomer && !hindrance(applicant, target) ? 1 : 0
  settleApplies(applicant, target)
  friendsApplies.change(apply.friendsApplyId, { addServiceProvider, addCustomer })
  befriend(target, applicant, contactsGroupId)
  if (addServiceProvider) serve(target, applicant)
  if (addCustomer) serve(applicant, target)
  notifyAnswer(applicant, target, '联系人申请已通过', '已同意您的申请，你们现在是联系人了。')
}
