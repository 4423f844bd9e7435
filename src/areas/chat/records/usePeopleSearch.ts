import { friend } from '@/areas/contacts/applying/friend'
import type { UserLinker } from '@/components/search/types'
import { useRecordSearch } from './useRecordSearch'

/** Whom the person knows by a name that holds the keyword; who was found stays until the next answer. */
export const usePeopleSearch = () =>
  useRecordSearch<UserLinker>(async (keyword, hits) => {
    if (keyword) hits.push(...(await friend.searchUserLinkers(keyword).catch(() => [])))
  })
