import { expect, test } from 'vitest'
import { covers, dragged, pinched, placed, pulledBack, type Handle } from './cropGeometry'

const area = { width: 375, height: 619 }
const tall = { width: 1000, height: 2000 }
const wide = { width: 2000, height: 1000 }

test.each([
  ['a tall picture, square frame', tall, 1, { x: 31.25, y: 153.25, width: 312.5, height: 312.5 }, -65.5],
  ['a wide picture, square frame', wide, 1, { x: 93.75, y: 215.75, width: 187.5, height: 187.5 }, 215.75],
  [
    'a tall picture, free frame',
    tall,
    undefined,
    { x: 11.25, y: 18.57, width: 352.5, height: 581.86 },
    -65.5,
  ],
])('first place of %s', (_, real, ratio, frame, top) => {
  const places = placed(area, real, ratio)
  for (const side of ['x', 'y', 'width', 'height'] as const)
    expect(places.frame[side]).toBeCloseTo(frame[side], 6)
  expect(places.picture).toMatchObject({ x: 0, y: top, width: 375, scale: 1, turns: 0 })
})

test('a pinch scales by the way of the fingers and never to nothing', () => {
  const { picture } = placed(area, tall)
  expect(pinched(picture, 1, 150)).toBeCloseTo(1.2)
  expect(pinched(picture, 1.2, -150)).toBeCloseTo(1)
  expect(pinched(picture, 0.1, -300)).toBe(0.1)
})

test('a moved picture is pulled back until it fills the frame', () => {
  const { picture, frame } = placed(area, tall, 1)
  const back = (moved: object) => pulledBack({ ...picture, ...moved }, frame)
  expect(back({ x: 100, y: 300 })).toMatchObject({ x: 31.25, y: 153.25 })
  expect(back({ x: -100, y: -700 })).toMatchObject({ x: -31.25, y: -284.25 })
  expect(back({ x: 10, y: -80 })).toMatchObject({ x: 10, y: -80 })
  expect(covers(back({ x: 300, y: 500, scale: 1.4 }), frame)).toBe(true)
  expect(covers({ ...picture, scale: 0.8 }, frame)).toBe(false)
})

test.each<[Handle, number, number, object]>([
  ['middle-left', 20, 99, { x: 51.25, y: 153.25, width: 292.5, height: 312.5 }],
  ['middle-left', 400, 0, { x: 293.75, width: 50 }],
  ['middle-right', -400, 0, { x: 31.25, width: 50 }],
  ['middle-right', 40, 0, { x: 31.25, width: 312.5 }],
  ['left-top', -10, -20, { x: 21.25, y: 133.25, width: 322.5, height: 332.5 }],
  ['right-bottom', 40, 30, { width: 312.5, height: 342.5 }],
  ['middle-top', 0, 1000, { y: 415.75, height: 50 }],
])('handle %s dragged by %d, %d', (handle, dx, dy, expected) => {
  const { picture, frame } = placed(area, tall, 1)
  expect(dragged(frame, frame, handle, dx, dy, picture)).toMatchObject(expected)
})
