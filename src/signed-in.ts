import type { Plugged } from '@/shell/plugged'

/** What the areas do when something happens to the app; each list runs in order. */
export default {
  restored: [],
  signedIn: [],
  accountLoads: [],
  shown: [],
  online: [],
  channelOpen: [],
  cleared: [],
  commands: { refreshContacts: [], refreshIm: [], clearChatData: [], refreshBizRelation: [] },
} satisfies Plugged
