import { expect, test } from 'vitest'
import { drag, opensAfter, panelEnds, type Drag } from './panelGeometry'

const window = { windowWidth: 375, windowHeight: 812 }

test.each([
  [1, { top: 747, bottom: 747 }],
  [5, { top: 747, bottom: 747 }],
  [6, { top: 692, bottom: 747 }],
  [12, { top: 637, bottom: 747 }],
  [100, { top: 0, bottom: 747 }],
])('the ends of a panel with %i entries', (entries, ends) => {
  expect(panelEnds(entries, window)).toEqual(ends)
})

const ends = { top: 500, bottom: 700 }
const dragged = (start: Partial<Drag>, ...ys: number[]) =>
  ys.reduce((state, y) => drag(ends, state, y), {
    startY: 400,
    lastY: 400,
    boxTop: 700,
    scrollTop: 0,
    follows: false,
    ...start,
  })

test('the panel follows the finger between its ends', () => {
  expect(dragged({}, 390, 350).boxTop).toBe(650)
  expect(dragged({}, 390, 100).boxTop).toBe(500)
  expect(dragged({}, 390, 100, 120).boxTop).toBe(520)
  expect(dragged({}, 450).boxTop).toBe(700)
})

test.each([
  ['up', {}, 350, false],
  ['down', {}, 411, true],
  ['down, scrolled a little', { scrollTop: 99 }, 411, true],
  ['hardly down, scrolled a little', { scrollTop: 99 }, 410, false],
  ['down, scrolled far', { scrollTop: 100 }, 500, false],
])('an open panel drawn %s moves: %s', (_, start, y, moves) => {
  const after = dragged({ boxTop: 500, ...start }, y)
  expect(after.follows).toBe(moves)
  expect(after.boxTop > 500).toBe(moves)
})

test.each([
  ['closed', 59, 'up', false],
  ['closed', 60, 'up', true],
  ['open', 59, 'down', true],
  ['open', 60, 'down', false],
] as const)('%s, after %i px %s it is open: %s', (was, way, direction, opens) => {
  const start = { boxTop: was === 'open' ? 500 : 700 }
  expect(opensAfter(dragged(start, 400 + (direction === 'up' ? -way : way)), was === 'open')).toBe(opens)
})
