export type Placement = 'top-start' | 'top-end' | 'bottom-start' | 'bottom-end'

interface Size {
  width: number
  height: number
}

interface Anchor {
  /** Units of a screen 375 wide; pixels when `dynamic`. */
  x: number
  y: number
  /** "default" lets the quarter of the window decide. */
  placement?: Placement | 'default'
  /** The anchor is a point in pixels and is kept `gap` away from the edges of the window. */
  dynamic?: boolean
  gap?: number
}

const within = (at: number, gap: number, length: number) => Math.min(Math.max(at, gap), length - gap)

function byQuarter(x: number, y: number, { width, height }: Size): Placement {
  const side = x > width / 2 ? 'end' : 'start'
  const below = y > height / 2 && x !== width / 2
  return `${below ? 'bottom' : 'top'}-${side}`
}

/** Where a box stands that points at an anchor: below it for "top", above it for "bottom". */
export function placePopover(anchor: Anchor, box: Size, window: Size) {
  const { placement = 'default', gap = 20 } = anchor
  const scale = window.width / 375
  const x = anchor.dynamic ? within(anchor.x, gap, window.width) : anchor.x * scale
  const y = anchor.dynamic ? within(anchor.y, gap, window.height) : anchor.y * scale

  const placed = placement === 'default' ? byQuarter(x, y, window) : placement
  const top = {
    'top-start': y + 9,
    'top-end': y + 9,
    'bottom-start': y - 18 - box.height,
    'bottom-end': y - 9 - box.height,
  }[placed]
  return { top, left: placed.endsWith('start') ? x - 15 : x + 15 - box.width, placement: placed }
}
