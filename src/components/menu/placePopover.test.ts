import { expect, test } from 'vitest'
import { placePopover } from './placePopover'

const phone = { width: 375, height: 667 }
const box = { width: 150, height: 100 }

test.each([
  [{ x: 336, y: 80, placement: 'top-end' }, 375, 89, 201],
  [{ x: 336, y: 80, placement: 'top-end' }, 414, 97.32, 235.944],
  [{ x: 100, y: 300, placement: 'top-start' }, 375, 309, 85],
  [{ x: 100, y: 300, placement: 'bottom-start' }, 375, 182, 85],
  [{ x: 300, y: 300, placement: 'bottom-end' }, 375, 191, 165],
  // kept 20 from the edges
  [{ x: 5, y: 660, placement: 'bottom-end', dynamic: true }, 375, 538, -115],
  [{ x: 370, y: 3, placement: 'top-start', dynamic: true }, 375, 29, 340],
  [{ x: 370, y: 200, placement: 'top-start', dynamic: true, gap: 40 }, 414, 209, 355],
] as const)('%o in a window %i wide', (anchor, width, top, left) => {
  const placed = placePopover(anchor, box, { ...phone, width })
  expect(placed.top).toBeCloseTo(top)
  expect(placed.left).toBeCloseTo(left)
})

test.each([
  [300, 500, 'bottom-end'],
  [100, 100, 'top-start'],
  [300, 100, 'top-end'],
  [100, 500, 'bottom-start'],
  [187.5, 100, 'top-start'],
  [187.5, 500, 'top-start'],
  [300, 333.5, 'top-end'],
])('the quarter of (%d, %d) gives %s', (x, y, placement) => {
  expect(placePopover({ x, y }, box, phone).placement).toBe(placement)
})
