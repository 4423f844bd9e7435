import type { PhoneBookEntry } from '@contract/contacts'

const isMobile = (number: string) => /^1[3-9]\d{9}$/.test(number)

/** Those with a mobile number, and only these numbers of them, without blanks. */
export const acceptedEntries = (contacts: PhoneBookEntry[]) =>
  contacts
    .map(({ name, numbers }) => ({
      name,
      numbers: numbers.map((number) => number.replace(/\s/g, '')).filter(isMobile),
    }))
    .filter(({ numbers }) => numbers.length)

const typedNumber = /(?<!\d)1(?: ?\d){10}(?!\d)/g

/** Reads contacts from a typed text: one a line, the numbers beside the name or alone. */
export const contactsIn = (text: string): PhoneBookEntry[] =>
  text.split('\n').map((line) => {
    const numbers = line.match(typedNumber) ?? []
    const name = line
      .replace(typedNumber, '')
      .replace(/[\s,，;；:：、]+/g, ' ')
      .trim()
    return { name: name || (numbers[0] ?? ''), numbers }
  })
