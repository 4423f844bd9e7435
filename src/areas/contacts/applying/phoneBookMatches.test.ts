import { answer, answerLater } from '@/test-phone'
import type { LetterGroup, MobileContact } from '@contract/contacts'
import { expect, test, vi } from 'vitest'
import { useContactsData } from '@/store/contactsData'
import { matchPhoneBook } from './phoneBookMatches'

const found = (name: string): LetterGroup<MobileContact>[] => [
  { letter: 'A', list: [{ name, phone: '', userLogo: '', userCode: '1' }] },
]
const entries = [{ name: '王建国', numbers: ['13800000004'] }]
const shown = () => useContactsData().mobileContacts.flatMap(({ list }) => list.map(({ name }) => name))

test('who was looked up as a friend never shows among customers, also when the answer is late', async () => {
  const [friends, customers] = [
    'friends-apply/listMobileContacts',
    'mgr/org/org-customer-apply/listMobileContacts',
  ] as const
  answer({ [friends]: found('朋友') })
  matchPhoneBook(friends, entries)
  await vi.waitFor(() => expect(shown()).toEqual(['朋友']))

  const answerLate = answerLater(friends)
  matchPhoneBook(friends, entries)
  expect(shown()).toEqual(['朋友'])
  answer({ [customers]: found('客户') })
  matchPhoneBook(customers, entries, 'A')
  expect(shown()).toEqual([])
  await vi.waitFor(() => expect(shown()).toEqual(['客户']))
  answerLate(found('朋友'))
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(shown()).toEqual(['客户'])
})
