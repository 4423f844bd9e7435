import type { PhoneBookEntry } from '@contract/contacts'
import { read } from '@/shell/http'
import { questions } from '@/shell/session'
import { useContactsData } from '@/store/contactsData'

const asked = questions()
/** For whom the people in the store were looked up: they are marked as friends, or as an organisation's customers. */
let foundFor = ''

/**
 * Looks up who of the phone's address book has an account. The store shows them when the answer comes, and until then
 * those found before for the same purpose.
 */
export function matchPhoneBook(
  path: 'friends-apply/listMobileContacts' | 'mgr/org/org-customer-apply/listMobileContacts',
  entries: PhoneBookEntry[],
  orgCode?: string,
) {
  const { updateMobileContacts } = useContactsData()
  const purpose = `${path} ${orgCode}`
  if (foundFor !== purpose) updateMobileContacts([])
  foundFor = purpose
  if (!entries.length) return
  const isNewest = asked.begin()
  read(path, { mobileContacts: encodeURI(JSON.stringify(entries)) }, { orgCode }).then(
    (found) => isNewest() && updateMobileContacts(found),
    (error) => console.warn('请求失败', error),
  )
}
