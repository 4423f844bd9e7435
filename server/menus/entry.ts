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
export const badge = (entry: Entry | false, ...counters: string[]) =>
  entry && { ...entry, menuNumName: counters.join() }

/** Says something beside an entry. */
export const tip = (entry: Entry | false, menuTip: string) => entry && { ...entry, menuTip }

const group =
  (showStyleType: 2 | 3) =>
  (title: string, ...entries: (Entry | false)[]): Entry | false => {
    const children = entries.filter((entry) => entry !== false)
    return children.length > 0 && { title, showStyleType, children }
  }
/** A heading with a grid of entries below it; nothing where there are none. */
export const grid = group(2)
/** A heading with a row for each entry below it; nothing where there are none. */
export const rows = group(3)

/** A finished list: no two entries with the same id, and none for what a person may not see. */
export const menu = (...entries: (Entry | false)[]): MenuPage[] =>
  entries
    .filter((entry) => entry !== false)
    .map(({ children, ...entry }) => ({
      ...entry,
      menuPageId: entry.actionEvent?.actionContent ?? entry.title,
      ...(children && { children: menu(...children) }),
    }))
