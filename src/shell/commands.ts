import type { Commands, WsMessage } from '@contract/commands'
import { navigateTo } from '@/platform/pages/stack'
import { getClientInfo } from '@/platform/push'
import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { $account } from './account'
import { $actionEvent } from './actionEvent'
import { $appUpdate } from './appUpdate'
import { changedElsewhere } from './changes'
import { $login } from './login'
import { $messageCount, badges } from './messageCount'
import { identyMessageApi, messageSync } from './notices'
import { runCommand, runPlugged } from './plugged'

/** A command that means nothing without what comes along. */
const given =
  <Param>(act: (param: Param, moment?: number) => unknown) =>
  (param: Param | null | undefined, moment?: number) =>
    param && act(param, moment)

/** What the phone does at each command of the server. */
const table: {
  [Sign in keyof Commands]: (param: Commands[Sign] | null | undefined, moment?: number) => unknown
} = {
  openSetting: () => navigateTo('/pages/mgr/personal/setting/setting'),
  refreshContacts: given((param, moment) => {
    for (const kind of ['contact', 'customer', 'provider'] as const) changedElsewhere(kind, undefined, moment)
    return runCommand('refreshContacts', param)
  }),
  refreshAccount: $account.getAccountBase,
  async refreshUserData(param, moment) {
    changedElsewhere('organisation', undefined, moment)
    $account.getMyOrgList()
    $account.getMyOrgApplyList()
    $account.getIdentyQrcode()
    identyMessageApi.initAllIdentyMessage()
    runPlugged('identitiesLoad')
    if (param?.refreshIm) await runCommand('refreshIm')
    if (param?.reloadIm) await runCommand('reloadIm')
  },
  refreshNotice: given(({ identyType, orgCode }) => messageSync.refreshMessageSync(identyType, orgCode)),
  loginOutApp(param) {
    if (param?.tip) toast(param.tip)
    return $login.clearLoginInfo()
  },
  updateOrgBusinessCount: given(({ orgCode, orgBusinessCountList }) => {
    badges.changed()
    $messageCount.updateOrgBusinessCountList(orgCode, orgBusinessCountList)
  }),
  updateUserBusinessCount: given(({ userBusinessCountList }) => {
    badges.changed()
    $messageCount.updateUserBusinessCountList(userBusinessCountList)
  }),
  refreshOrgStructure: given(({ orgCode }, moment) => {
    changedElsewhere('member', undefined, moment)
    // The organisations have this number, too, and are asked for until they come.
    return $messageCount.queryOrgStructureTips(orgCode).catch($account.getMyOrgList)
  }),
  refreshOrgApply: $account.getMyOrgApplyList,
  refreshUserBizMessageCount: $account.refreshUserBizMessageCount,
  setStorage: given(({ key, value }) => storage.set(key, value)),
  async getClientInfo() {
    const info = await getClientInfo()
    toast(info.clientid || '设备信息不存在')
    setTimeout(() => toast(JSON.stringify(info)), 5000)
  },
  execActionEvent: given($actionEvent.action),
  refreshIm: () => runCommand('refreshIm'),
  checkAppUpdate: () => $appUpdate.checkAppUpdate(),
  clearChatData: () => runCommand('clearChatData'),
  recordChanged: given(({ kind, id }, moment) => changedElsewhere(kind, id, moment)),
  refreshBizRelation: given((param, moment) => {
    changedElsewhere('contact', undefined, moment)
    return runCommand('refreshBizRelation', param)
  }),
}

/** Carries out a command; one that this phone does not know is ignored. */
export function obey({ bizSign, bizParam, moment }: WsMessage) {
  if (Object.hasOwn(table, bizSign))
    return (table[bizSign] as (param: unknown, moment?: number) => unknown)(bizParam, moment)
}
