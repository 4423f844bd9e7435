import { contactsSync } from '@/areas/contacts/contactsSync'
import { $bizInfo } from '@/areas/im/bizInfo'
import { $timBiz } from '@/areas/im/timBiz'
import { $timInit } from '@/areas/im/timInit'
import { holdDatabases } from '@/platform/database/held'
import { $fileUtil, dropKeptChoices } from '@/platform/files'
import { clearMessages } from '@/platform/push'
import { $appUpdate } from '@/shell/appUpdate'
import type { Plugged } from '@/shell/plugged'
import { pushMessage } from '@/shell/push'

/** What the areas do when something happens to the app; each list runs in order. */
export default {
  restored: [holdDatabases, $timInit.loadLocalImAccountData],
  signedIn: [holdDatabases, $timInit.loadOnlineImData],
  settled: [$timInit.checkImOnlineLoad, () => $appUpdate.checkAppUpdate()],
  accountLoads: [pushMessage.initPushEventListener, $timInit.checkImOnlineLoad],
  identitiesLoad: [contactsSync.initAllIdentyContacts],
  shown: [$timBiz.readOpenChat, $timInit.logInAgain],
  online: [
    (connected) => connected && $timInit.checkImOnlineLoad(),
    (connected) => connected && $timInit.logInAgain(),
  ],
  channelOpen: [$timInit.checkImOnlineLoad, $timInit.logInAgain],
  cleared: [
    $timInit.loginOutIm,
    clearMessages,
    dropKeptChoices,
    () => $fileUtil.clearDiretory('_doc/cache/'),
  ],
  commands: {
    refreshContacts: [contactsSync.refreshContacts],
    refreshIm: [$timInit.refreshIm],
    reloadIm: [$timInit.loadOnlineImData],
    clearChatData: [$timBiz.clearChatData],
    refreshBizRelation: [
      ({ myImUserId, targetImUserId }) => $bizInfo.syncBizRelation(myImUserId, [targetImUserId], true),
      ({ targetImUserId }) => $bizInfo.getUserProfileLast([targetImUserId]),
    ],
  },
} satisfies Plugged
