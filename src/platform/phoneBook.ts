interface PhoneContact {
  name: string
  numbers: string[]
}

declare global {
  interface Navigator {
    /** Only some phones' browsers have it. */
    contacts?: {
      select(
        properties: ['name', 'tel'],
        options: { multiple: true },
      ): Promise<{ name?: string[]; tel?: string[] }[]>
    }
  }
}

export const hasPhoneBook = () => navigator.contacts !== undefined

/** Opens the phone's address book, and gives whom the person picks there. Fails when it cannot be opened. */
export async function readPhoneBook(): Promise<PhoneContact[]> {
  const picked = await navigator.contacts!.select(['name', 'tel'], { multiple: true })
  return picked.map(({ name = [], tel = [] }) => ({ name: name[0] ?? '', numbers: tel }))
}
