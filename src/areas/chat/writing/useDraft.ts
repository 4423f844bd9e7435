import { computed, ref } from 'vue'
import { $localCache } from '@/shell/localCache'

/**
 * What is typed in a chat and not sent yet. It is still there when the person comes back, also after a restart. What has been
 * sent leaves it after the page has gone, too.
 */
export function useDraft(myUserId: string, targetUserId: string) {
  const chat = `${myUserId} ${targetUserId}`
  const typed = ref(($localCache.getChatDrafts() || {})[chat] ?? '')
  return computed({
    get: () => typed.value,
    set(text) {
      typed.value = text
      const { [chat]: before, ...others } = $localCache.getChatDrafts() || {}
      $localCache.saveChatDrafts(text ? { ...others, [chat]: text } : others)
    },
  })
}
