import type { IdentityType } from '@contract/account'
import type { FriendsApply } from '@contract/contacts'
import { getFullDate } from '@rules/dates'
import { now } from '../clock'
import { collection } from '../database'
import { newNo } from '../random'
import { command } from '../reach'
import { ownerOf, type Identity } from './identity'
import { profileOf } from './profile'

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

export function applyAsFriend(
  from: Identity,
  to: Identity,
  note: string,
  fields: Partial<StoredFriendsApply> = {},
) {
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
  command(ownerOf(to), 'refreshContacts', {
    types: ['REFRESH_IDENTY_CONTACTS_APPLY'],
    identyType: to.identyType,
    orgCode: to.orgCode,
  })
}

function shown({ time, ...apply }: Readonly<StoredFriendsApply>): FriendsApply {
  const applicant = profileOf(apply.applyIdentyType, apply.applyIdentyCode)
  const target = profileOf(apply.targetIdentyType, apply.targetIdentyCode)
  const date = getFullDate(new Date(time * 1000))
  return {
    ...apply,
    applyName: applicant.name,
    applyLogo: applicant.logo,
    applyOrgName: applicant.orgName,
    outsideState: applicant.outsideState,
    outsideEmployeeName: applicant.outsideName,
    targetName: target.name,
    targetLogo: target.logo,
    targetOrgName: target.orgName,
    isExpiry: apply.state === 0 && time + lifetime < now() ? 1 : 0,
    createTime: date,
    applyDate: date,
  }
}

/** Newest first. */
export const receivedApplies = ({ identyCode }: Identity) =>
  friendsApplies
    .filter({ targetIdentyCode: identyCode })
    .sort((a, b) => b.time - a.time)
    .map(shown)
