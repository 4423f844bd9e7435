import { changed } from '@/shell/changes'
import { change, read } from '@/shell/http'
import { contactsSync } from '@/areas/contacts/contactsSync'
import type { Sides } from '@/areas/contacts/sides'

/** What one identity calls another. */
export const chatConfigApi = {
  /** Gives a private name; an empty one takes it away. */
  async updateNoteName({ myOrgCode: orgCode, ...sides }: Sides, noteName: string) {
    const ids = await change('chat/chat-config/updateNoteName', { ...sides, noteName }, { orgCode })
    void changed('contact')
    contactsSync.updateNoteNameSync({ ...ids, orgCode, myIdentyType: sides.myIdentyType })
  },
  getChatName: ({ myOrgCode: orgCode, ...sides }: Sides) =>
    read('chat/chat-config/getChatName', sides, { orgCode }),
  /** Refuses what someone writes, or takes it again. */
  updateRefuseChatState: ({ myOrgCode: orgCode, ...sides }: Sides, refuse: boolean) =>
    change('chat/chat-config/updateRefuseChatState', { ...sides, refuseState: refuse ? 1 : 0 }, { orgCode }),
}
