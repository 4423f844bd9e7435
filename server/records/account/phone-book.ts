import type { LetterGroup, MobileContact, PhoneBookEntry } from '@contract/contacts'
import { byLetter } from '../../letters'
import { refuse } from '../../refuse'
import { findByPhone, type Account } from './account'

/** Reads a phone's address book, which is sent as URL-encoded JSON. */
function entriesIn(mobileContacts: string): PhoneBookEntry[] {
  try {
    const entries: PhoneBookEntry[] = JSON.parse(decodeURI(mobileContacts))
    return entries.map(({ name, numbers }) => ({ name: String(name), numbers: numbers.map(String) }))
  } catch {
    throw refuse('通讯录格式有误')
  }
}

/** Those of an address book who have an account, by letter; names that begin with another sign stand below "well". */
export function findInPhoneBook<More extends object>(
  mobileContacts: string,
  self: Readonly<Account>,
  more: (account: Readonly<Account>) => More,
): LetterGroup<MobileContact & More>[] {
  const found = entriesIn(mobileContacts).flatMap(({ name, numbers }) =>
    numbers.flatMap((phone) => {
      const account = phone && findByPhone(phone)
      if (!account || account.userAccountNo === self.userAccountNo) return []
      const { userAccountNo: userCode, userLogo } = account
      return { name, phone, userLogo, userCode, ...more(account) }
    }),
  )
  return byLetter(found, ({ name }) => name).map(({ letter, list }) => ({
    letter: letter === 'Z1' ? 'well' : letter,
    list,
  }))
}
