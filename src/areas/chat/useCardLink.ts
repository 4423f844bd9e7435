import type { ChatCalls } from '@contract/chat'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'
import { change } from '@/shell/http'
import { useChatData } from '@/store/chatData'
import { myOrgCode } from './peer'

type Code<Path extends keyof ChatCalls> = Omit<ChatCalls[Path]['ask'], 'myIdentyType'>

/** Gives a way to the page on which the order of a card is shown to the person, as the server knows them. */
export function useCardLink<Path extends keyof ChatCalls>(path: Path) {
  const { navigateTo } = usePage()
  return async (code: Code<Path>) => {
    const myIdentyType = useChatData().currentConversation.myProfile.accountType ?? 1
    const reply = await change(path, { ...code, myIdentyType } as never, { orgCode: myOrgCode() })
    if (reply.code === 1) await navigateTo(reply.data as string)
    else toast(reply.msg)
  }
}
