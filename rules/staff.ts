import { same } from './addresses'

interface StaffChange {
  type: 'add' | 'delete'
  orgEmployeeNo: string
}

/** What turns the current staff into the ticked one: first who comes, then who goes. */
export const staffChanges = (ticked: string[], current: string[]): StaffChange[] => [
  ...ticked
    .filter((one) => !current.some((other) => same(one, other)))
    .map((orgEmployeeNo) => ({ type: 'add' as const, orgEmployeeNo })),
  ...current
    .filter((one) => !ticked.some((other) => same(one, other)))
    .map((orgEmployeeNo) => ({ type: 'delete' as const, orgEmployeeNo })),
]

/** The numbers of those who are ticked to begin with. */
export const tickedOf = (people: { orgEmployeeNo: string; checked: boolean }[]) =>
  people.filter(({ checked }) => checked).map(({ orgEmployeeNo }) => orgEmployeeNo)
