import { onBeforeUnmount } from 'vue'
import { friend } from '@/areas/contacts/applying/friend'
import type { UserLinker } from '@/components/search/types'
import { onChanged } from '@/shell/changes'
import { useRecordSearch } from './useRecordSearch'

/**
 * Whom the person knows by a name that holds the keyword; who was found stays until the next answer. It is searched again when
 * the person comes back from a card, where names and friendships can change.
 */
export function usePeopleSearch() {
  const search = useRecordSearch<UserLinker>(async (keyword, hits) => {
    if (keyword) hits.push(...(await friend.searchUserLinkers(keyword).catch(() => knownFor(keyword))))
  })
  /** Where no answer comes, the same word still finds those that it has found. */
  const knownFor = (keyword: string): UserLinker[] =>
    search.found.value.keyword === keyword ? search.found.value.hits : []
  onBeforeUnmount(onChanged('contact', search.again))
  return search
}
