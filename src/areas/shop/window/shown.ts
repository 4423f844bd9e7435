import type { Flag } from '@contract/calls'
import { changeOf } from '@/shell/changes'

/** Changes how a shop arranges what buyers see. */
export const changeShop = changeOf('shop')

/** How the entry at a place of a list can move: past a neighbour that is pinned as well, or isn't either. */
export const movesFor = (
  entries: readonly { topState: Flag }[],
  place: number,
  move: (increment: 1 | -1) => Promise<unknown>,
) =>
  ([1, -1] as const)
    .filter((up) => entries[place] && entries[place - up]?.topState === entries[place].topState)
    .map((up) => ({ label: up === 1 ? '上移一位' : '下移一位', change: () => move(up) }))
