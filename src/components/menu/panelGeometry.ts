/** Where the panel's top edge lies when it is open and when it is closed, px from the top of the window. */
interface Ends {
  top: number
  bottom: number
}

export const perRow = 5
const handle = 20
const row = 110

/** Closed, the panel shows its handle and one row of entries; open, all rows that the window has room for. */
export function panelEnds(entries: number, window: { windowWidth: number; windowHeight: number }): Ends {
  const upx = window.windowWidth / 750
  const rows = Math.ceil(entries / perRow)
  return {
    top: Math.max(0, window.windowHeight - (handle + rows * row) * upx),
    bottom: window.windowHeight - (handle + row) * upx,
  }
}

export interface Drag {
  startY: number
  lastY: number
  /** The panel's top edge. */
  boxTop: number
  /** How far the panel's content is scrolled. */
  scrollTop: number
  /** The last move moved the panel, not its content. */
  follows: boolean
}

/** The finger has moved to `y`. An open panel moves only downwards, and only when its content is at the top. */
export function drag({ top, bottom }: Ends, before: Drag, y: number): Drag {
  const scrollTop = before.scrollTop < 100 && y - before.startY > 10 ? 0 : before.scrollTop
  const follows = before.boxTop !== top || (y > before.lastY && scrollTop === 0)
  const boxTop = follows ? Math.min(bottom, Math.max(top, before.boxTop + y - before.lastY)) : before.boxTop
  return { ...before, lastY: y, boxTop, scrollTop, follows }
}

/** Whether the released panel opens. A short way leads back to where the panel was. */
export function opensAfter({ startY, lastY }: Drag, wasOpen: boolean) {
  const down = lastY - startY
  return Math.abs(down) < 60 ? wasOpen : down < 0
}
