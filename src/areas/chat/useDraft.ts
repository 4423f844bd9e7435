import { ref, watch } from 'vue'
import { $localCache } from '@/shell/localCache'

/** What is typed in a chat and not sent yet. It is still there when the person comes back, also after a restart. */
export function useDraft(myUserId: string, targetUserId: string) {
  const chat = `${myUserId} ${targetUserId}`
  const text = ref(($localCache.getChatDrafts() || {})[chat] ?? '')
  watch(text, (typed) => {
    const { [chat]: before, ...others } = $localCache.getChatDrafts() || {}
    $localCache.saveChatDrafts(typed ? { ...others, [chat]: typed } : others)
  })
  return text
}
