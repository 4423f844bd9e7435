import type { ActionEvent, MenuPage } from '@contract/action'

/** An entry without its id, which is made where the list is. */
export type Entry = Omit<MenuPage, 'menuPageId' | 'children'> & { children?: Entry[] }

const open = (actionType: ActionEvent['actionType']) => (title: string, icon: string, route: string) =>
  ({ title, icon, iconSize: '44upx', actionEvent: { actionType, actionContent: route } }) satisfies Entry

/** An entry that opens a page. */
export const page = open('navigateTo')
/** An entry that leads to another tab. */
export const tab = open('switchTab')

/** Puts the sum of the named counters on an entry. */
export const badge = (entry: Entry, ...counters: string[]): Entry => ({
  ...entry,
  menuNumName: counters.join(),
})

/** A heading with a grid of entries below it. */
export const grid = (title: string, ...children: Entry[]): Entry => ({ title, showStyleType: 2, children })
/** A heading with a row for each entry below it. */
export const rows = (title: string, ...children: Entry[]): Entry => ({ title, showStyleType: 3, children })

/** A finished list: no two entries with the same id, and none for what a person may not see. */
export const menu = (...entries: (Entry | false)[]): MenuPage[] =>
  entries
    .filter((entry) => entry !== false)
    .map(({ children, ...entry }) => ({
      ...entry,
      menuPageId: entry.actionEvent?.actionContent ?? entry.title,
      ...(children && { children: menu(...children) }),
    }))
