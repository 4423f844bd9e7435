import { setBadge } from '@/platform/badge'
import { storage } from '@/platform/storage'

/** The person has seen the app: its icon carries no number any more. */
export function clearAppBadge() {
  setBadge(0)
  storage.set('app_badge_num', 0)
}
