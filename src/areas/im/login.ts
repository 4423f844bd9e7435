import { watch } from 'vue'
import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'

/** How long people wait for the login, where the app has just started. */
const patience = 6000

function isLoginToCome() {
  const { isLoggingIn, onlineUpdate, loadFailed } = useChatData()
  return isLoggingIn || (!onlineUpdate && !loadFailed)
}

/** Waits for something that the login brings, unless it is over. */
export async function broughtByLogin(isThere: () => boolean) {
  const isOver = () => isThere() || !isLoginToCome()
  if (isOver()) return
  await new Promise((resolve) => {
    watch(isOver, resolve, { once: true })
    setTimeout(resolve, patience)
  })
}

/** Says why an identity cannot chat: the server does not name it, as after a suspension, or nobody could ask yet. */
export function tellNoChats(own: string, words: string) {
  const { onlineUpdate, loadFailed, getCurrentTimSdk } = useChatData()
  const isKnown = getCurrentTimSdk(own) || !onlineUpdate || loadFailed
  toast(isKnown ? words : '您现在不能用此身份聊天')
}
