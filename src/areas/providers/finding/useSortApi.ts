import type { Seen } from '@contract/calls'
import type { Ask } from '@contract/index'
import { contactsSync } from '@/areas/contacts/contactsSync'
import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('savedSearch')

const ofPerson = 'serviceProvider/personalServiceProviderSort'
const ofEmployee = 'emp/empServiceSort'

/** The words of a saved search, and its conditions. */
export type SavedSearch = Omit<Ask<`${typeof ofPerson}/saveOrgServiceUseSort`>, 'pId'>

/**
 * The favourite service providers of the person, or of an employee of an organisation: categories, and saved searches
 * below them. Each change ends when the store has the new tree.
 */
export function useSortApi(orgCode: string) {
  const start = orgCode ? ofEmployee : ofPerson
  const options = { orgCode }
  // The tree is read anew after a failure too: others may have been faster.
  const done = (changed: Promise<unknown>) =>
    changed.finally(() => contactsSync.orgServiceUseSortSync(orgCode))
  return {
    addOrgServiceUseSort: (sortName: string) =>
      done(change(`${start}/saveOrgServiceUseSort`, { sortName }, options)),
    addChildOrgServiceUseSort: (pId: string, search: SavedSearch) =>
      done(change(`${start}/saveOrgServiceUseSort`, { pId, ...search }, options)),
    updateOrgServiceUseSort: (orgServiceUseSortId: string, sortName: string) =>
      done(change(`${start}/updateSortName`, { orgServiceUseSortId, sortName }, options)),
    updateChildOrgServiceUseSort: (orgServiceUseSortId: string, search: SavedSearch & Seen) =>
      done(change(`${start}/updateSort`, { orgServiceUseSortId, ...search }, options)),
    delOrgServiceUseSort: (orgServiceUseSortId: string) =>
      done(change(`${start}/deleteOrgServiceUseSort`, { orgServiceUseSortId }, options)),
    setTopOrgServiceUseSort: (orgServiceUseSortId: string) =>
      done(change(`${start}/setTop`, { orgServiceUseSortId }, options)),
    cancelTopOrgServiceUseSort: (orgServiceUseSortId: string) =>
      done(change(`${start}/cancelTop`, { orgServiceUseSortId }, options)),

    listChildSort: (pId: string, keyword: string) =>
      read(`${start}/listChildSort`, { pId, keyword }, options),
    getSortDetail: (orgServiceUseSortId: string) =>
      read(`${start}/getSortDetail`, { orgServiceUseSortId }, options),
    searchServiceProvider: (search: Ask<`${typeof ofPerson}/searchServiceProvider`>) =>
      read(`${start}/searchServiceProvider`, search, options),
    searchServiceProviderBySort: (orgServiceUseSortId: string) =>
      read(`${start}/searchServiceProviderBySort`, { orgServiceUseSortId }, options),
  }
}
