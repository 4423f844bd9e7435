import { shallowRef } from 'vue'
import type { UserProfile } from '@contract/im'
import { $bizInfo } from '@/areas/im/bizInfo'
import { usePage } from '@/components/page/usePage'

/** The two sides of the chat that a page was opened for, as the phone knows them. */
export function useSides() {
  const { myUserId = '', targetUserId = '' } = usePage().query
  const mine = shallowRef<Partial<UserProfile>>({ imUserId: myUserId })
  const peer = shallowRef<Partial<UserProfile>>({ imUserId: targetUserId })
  void $bizInfo.getProfiles([myUserId, targetUserId]).then((profiles) => {
    mine.value = profiles.get(myUserId) ?? mine.value
    peer.value = profiles.get(targetUserId) ?? peer.value
  })
  return { myUserId, targetUserId, mine, peer }
}
