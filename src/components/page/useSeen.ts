import { onBeforeUnmount } from 'vue'
import { whenOnline } from '@/platform/system'
import { usePage } from './usePage'

/**
 * Gives a way to note that something new stands on the page. `read` follows once the person sees it: not while another page
 * lies over this one, nor while the app is in the background. What failed is tried again when they or the network come back.
 */
export function useSeen(read: () => Promise<unknown>) {
  const { onShow, onHide } = usePage()
  let isCovered = false
  let isNew = false

  function look() {
    if (!isNew || isCovered || document.hidden) return
    isNew = false
    read().catch(() => (isNew = true))
  }
  onHide(() => (isCovered = true))
  onShow(() => {
    isCovered = false
    look()
  })
  document.addEventListener('visibilitychange', look)
  whenOnline(look)
  onBeforeUnmount(() => document.removeEventListener('visibilitychange', look))

  return () => {
    isNew = true
    look()
  }
}
