import { inject, provide, type InjectionKey, type Ref } from 'vue'
import type { Point } from '@/components/menu/longpress'
import type { ChatMessage } from '@/store/chatRecords'

/** What the chat page offers to the rows in it. */
interface Chat {
  /** What is being typed. */
  draft: Ref<string>
  /** The ID of the voice message that is playing. */
  playMsgid: Readonly<Ref<string>>
  /** The ID of the message whose menu is open. */
  selectMsgId: Readonly<Ref<string>>
  /** Plays a voice message, or stops it. */
  playVoice(message: ChatMessage): void
  /** Shows a picture or film on the whole screen. */
  openImageVideoPre(message: ChatMessage): void
  /** Opens the card of the other one. */
  openCard(): unknown
  /** Opens the menu of a message where the finger is. */
  onLongtap(message: ChatMessage, point: Point): void
}

const key: InjectionKey<Chat> = Symbol('chat')

export const provideChat = (chat: Chat) => provide(key, chat)
export const useChat = () => inject(key)!
