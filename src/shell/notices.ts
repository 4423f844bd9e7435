import type { WhichIdentity } from '@rules/identity'
import { same } from '@rules/addresses'
import { useAppData } from '@/store/appData'
import { read, replyTo } from './http'
import { loader } from './loader'
import { $localCache } from './localCache'
import { questions } from './session'

type Type = WhichIdentity['identyType']

const save = () => $localCache.saveIdentyMessageList(useAppData().identyMessageList)

const queryUserMessage = (pageNo?: number, pageSize?: number) =>
  read('message/getMyMessagePage', { pageNo, pageSize })
const queryEmpMessage = (orgCode: string, pageNo?: number, pageSize?: number) =>
  read('emp/message/queryEmpMessage', { pageNo, pageSize }, { orgCode })
const readAccountMessage = () => replyTo('message/readAccountMessage', {})
const readEmpMessage = (orgCode: string) => replyTo('emp/message/readOrgMessage', {}, { orgCode })

const asked = questions()

/** The system's notices to each identity. */
export const identyMessageApi = {
  initAllIdentyMessage: loader(
    () => asked.upToDate(() => read('message/getAllIdentyMessage', {})),
    (list) => {
      useAppData().updateIdentyMessageList(list)
      save()
    },
    { keptAs: 'identyMessageListLocal' },
  ),
  /** One page of an identity's notices; the first one also renews what the store shows. */
  async queryMessage(identyType: Type, orgCode: string, pageNo?: number, pageSize?: number) {
    const isFirst = !pageNo || pageNo === 1
    const renews = isFirst ? asked.begin(`${identyType} ${orgCode}`) : () => false
    const notices = await asked.upToDate(() =>
      same(identyType, 1) ? queryUserMessage(pageNo, pageSize) : queryEmpMessage(orgCode, pageNo, pageSize),
    )
    if (renews()) {
      asked.changed()
      useAppData().refreshMessage({ identyType, orgCode, ...notices })
      save()
    }
    return notices
  },
  queryUserMessage,
  queryEmpMessage,

  async readMessage(identyType: Type, orgCode: string) {
    const reply = await (same(identyType, 1) ? readAccountMessage() : readEmpMessage(orgCode))
    messageSync.refreshMessageUnreadNum(identyType, orgCode, 0)
    return reply
  },
  readAccountMessage,
  readEmpMessage,
}

/** Keeps the notices in the store and on the phone as the server has them. */
export const messageSync = {
  refreshMessageSync(identyType: Type, orgCode: string) {
    identyMessageApi.queryMessage(identyType, orgCode).catch(identyMessageApi.initAllIdentyMessage)
  },
  refreshMessageUnreadNum(identyType: Type, orgCode: string, unreadNum: number) {
    asked.changed()
    useAppData().updateMessageRead({ identyType, orgCode, unreadNum })
    save()
  },
}
