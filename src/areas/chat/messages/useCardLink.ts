import type { ChatCalls } from '@contract/chat'
import { useSend } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { read } from '@/shell/http'
import { useChatData } from '@/store/chatData'
import { myOrgCode } from '@/areas/chat/openSides'

type Code<Path extends keyof ChatCalls> = Omit<ChatCalls[Path]['ask'], 'myIdentyType'>

/** Gives a way to the page on which the order of a card is shown to the person, as the server knows them. */
export function useCardLink<Path extends keyof ChatCalls>(path: Path) {
  const { navigateTo } = usePage()
  return useSend(async (code: Code<Path>) => {
    const myIdentyType = useChatData().currentConversation.myProfile.accountType ?? 1
    const ask = { ...code, myIdentyType } as ChatCalls[Path]['ask']
    await navigateTo((await read(path, ask as never, { orgCode: myOrgCode() })) as string)
  }).send
}
