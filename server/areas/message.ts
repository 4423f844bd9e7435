import type { MessageCalls } from '@contract/message'
import type { Handlers } from '../call'
import { asEmployee, identitiesOf, personal } from '../records/identity'
import { noticePage, readNotices } from '../records/notice'

export const message: Handlers<MessageCalls> = {
  'message/getAllIdentyMessage': ({ caller }) =>
    identitiesOf(caller).map((identity) => ({
      ...identity,
      ...noticePage(identity, {}),
    })),
  'message/getMyMessagePage': ({ ask, caller }) => noticePage(personal(caller), ask),
  'message/readAccountMessage'({ caller }) {
    readNotices(personal(caller))
    return null
  },
  'emp/message/queryEmpMessage': ({ ask, employee }) => noticePage(asEmployee(employee), ask),
  'emp/message/readOrgMessage'({ employee }) {
    readNotices(asEmployee(employee))
    return null
  },
}
