import type { ImCalls, UserProfile } from '@contract/im'
import type { Handlers } from '../call'
import { sign } from '../im/signature'
import type { Account } from '../records/account/account'
import { setRefusal } from '../records/contacts/refusal'
import { findIdentity, identitiesOf, type Identity } from '../records/identity/identity'
import { nameFor, profileOf } from '../records/identity/profile'
import { employeesOf } from '../records/organisation/employee'
import { business, isOpen, organisations } from '../records/organisation/organisation'
import { relationOf } from '../records/relation/relation'
import { refuse } from '../refuse'

const accountOf = ({ identyType, identyCode }: Identity, sessionId: string) => {
  const { imUserId } = profileOf(identyType, identyCode)
  return {
    imUserId,
    imToken: sign(imUserId, sessionId),
    accountNo: identyCode,
    platAccountType: identyType,
    forbidState: 0 as const,
    forbidTime: '',
  }
}

/** The caller's identity with a chat account. */
function own(caller: Readonly<Account>, imUserId: string) {
  const identity = findIdentity(imUserId)
  if (!identity || !identitiesOf(caller).some((one) => one.identyCode === identity.identyCode))
    throw refuse('身份不存在')
  return identity
}

/** Phones name several by a list, and one by its text. */
const identitiesIn = (imUserIds: string | string[]) =>
  [imUserIds].flat().flatMap((imUserId) => findIdentity(imUserId) ?? [])

function chatProfile({ identyType, identyCode, orgCode }: Identity, caller: Readonly<Account>): UserProfile {
  const profile = profileOf(identyType, identyCode)
  const organisation = organisations.get(orgCode)
  // A phone keeps one profile of a person for all its identities.
  const colleague = employeesOf(caller.userAccountNo).find((one) => one.orgCode === orgCode)
  return {
    imUserId: profile.imUserId,
    accountType: identyType,
    accountNo: identyCode,
    nick: nameFor(colleague ?? { orgCode: '' }, profile),
    avatar: profile.logo,
    employeeProfile: organisation
      ? {
          orgCode,
          orgName: organisation.orgName,
          orgShortName: organisation.orgShortName,
          orgEmployeeNo: identyCode,
          shopOpen: isOpen(organisation, business.shop) ? 1 : 0,
        }
      : null,
    userAccountProfile: organisation ? null : { userAccountNo: identyCode },
  }
}

export const im: Handlers<ImCalls> = {
  'chat/im/getImIdentityLoginKey': ({ caller, session }) =>
    identitiesOf(caller).map((identity) => accountOf(identity, session.sessionId)),

  'chat/im/getImIdentityLoginKeyOne': ({ ask, caller, session }) =>
    accountOf(own(caller, ask.imUserId), session.sessionId),

  'chat/im/getUserProfile': ({ ask, caller }) =>
    identitiesIn(ask.imUserIds).map((identity) => chatProfile(identity, caller)),

  'relation/getUserBizRelation'({ ask, caller }) {
    const mine = own(caller, ask.myImUserId)
    return identitiesIn(ask.targetImUserIds).map((target) => relationOf(mine, target))
  },

  'chat/chat-config/updateRefuseChatState'({ ask, identity }) {
    const { imUserId } = profileOf(ask.targetIdentyType, ask.targetIdentyCode)
    const target = findIdentity(imUserId)
    if (!target) throw refuse('对方不存在')
    setRefusal(identity, target, ask.refuseState === 1)
  },
}
