import type { BizRelation, RelationSide } from '@contract/im'
import { hasSignedIn } from '../im/events'
import { customerServiceNo } from './account'
import { employees } from './employee'
import { friends } from './friend'
import { ownerOf, type Identity } from './identity'
import { business, isOpen, organisations } from './organisation'
import { nameFor, profileOf } from './profile'
import { refuses } from './refusal'

const friendshipOf = (one: Identity, other: Identity) =>
  friends.find({ myIdentyCode: one.identyCode, targetIdentyCode: other.identyCode })

const isPlatform = ({ identyCode }: Identity) => identyCode === customerServiceNo

/** What `target` is to `mine`. Each kind of relation has its line here; whoever has one may chat. */
function kindsOf(mine: Identity, target: Identity) {
  const kinds = {
    friendRelation: friendshipOf(mine, target) !== undefined,
    teamRelation: mine.orgCode !== '' && mine.orgCode === target.orgCode,
    customer: false,
    customerManager: false,
    customerService: false,
    serviceProvider: false,
  }
  const known = Object.values(kinds).includes(true)
  return { ...kinds, tempChat: !known && (isPlatform(mine) || isPlatform(target)) }
}

/** What a party may do in quick trade. */
function quickTrade({ identyCode, orgCode }: Identity) {
  const employee = employees.get(identyCode)
  if (!employee) return { quickShowBuy: true, quickShowSell: false }
  const organisation = organisations.get(orgCode)
  return {
    quickShowBuy: employee.purchaseManager === 1,
    quickShowSell: employee.quickManager === 1 && !!organisation && isOpen(organisation, business.quick),
  }
}

/** One side as the other one sees it. */
function sideOf(side: Identity, other: Identity): RelationSide {
  const profile = profileOf(side.identyType, side.identyCode)
  const nickName = nameFor(other, profile)
  const noteName = friendshipOf(other, side)?.noteName ?? ''
  return {
    identityType: side.identyType,
    identityCode: side.identyCode,
    imUserId: profile.imUserId,
    orgCode: side.orgCode,
    nickName,
    noteName,
    showName: noteName || nickName,
    refuseChatState: refuses(side, other) ? 1 : 0,
    ...quickTrade(side),
    loginApp: hasSignedIn(profileOf(1, ownerOf(side)).imUserId),
  }
}

export function relationOf(mine: Identity, target: Identity): BizRelation {
  const kinds = kindsOf(mine, target)
  return {
    ...kinds,
    ...chatBetween(mine, target),
    myIdentityInfo: sideOf(mine, target),
    targetIdentityInfo: sideOf(target, mine),
  }
}

/** Whether two identities may exchange messages, and whether one of them does not want to. */
export const chatBetween = (mine: Identity, target: Identity) => ({
  canChat: mine.identyCode !== target.identyCode && Object.values(kindsOf(mine, target)).includes(true),
  hasRefuseChat: refuses(mine, target) || refuses(target, mine),
})
