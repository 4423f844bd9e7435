import { holdDatabases } from '@/platform/database/held'
import { $fileUtil } from '@/platform/files'
import { clearMessages } from '@/platform/push'
import type { Plugged } from '@/shell/plugged'
import { pushMessage } from '@/shell/push'
import { useChatData } from '@/store/chatData'

/** What the areas do when something happens to the app; each list runs in order. */
export default {
  restored: [holdDatabases],
  signedIn: [holdDatabases],
  accountLoads: [pushMessage.initPushEventListener],
  shown: [],
  online: [],
  channelOpen: [],
  cleared: [() => useChatData().clearImStore(), clearMessages, () => $fileUtil.clearDiretory('_doc/cache/')],
  commands: { refreshContacts: [], refreshIm: [], reloadIm: [], clearChatData: [], refreshBizRelation: [] },
} satisfies Plugged
