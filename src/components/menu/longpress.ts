import type { ObjectDirective } from 'vue'

export interface Point {
  x: number
  y: number
}

const patience = 400
/** A finger that moves further than this, in pixels, scrolls and does not press. */
const slack = 10

type Press = (point: Point) => void
const presses = new WeakMap<Element, Press | undefined>()

function listen(element: HTMLElement) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let from: Point = { x: 0, y: 0 }
  const giveUp = () => clearTimeout(timer)

  element.addEventListener('pointerdown', ({ clientX: x, clientY: y, isPrimary }) => {
    giveUp()
    if (!isPrimary || !presses.get(element)) return
    from = { x, y }
    timer = setTimeout(() => {
      // What the finger ends with is no tap any more.
      addEventListener('click', swallow, { capture: true, once: true })
      addEventListener('pointerdown', () => removeEventListener('click', swallow, true), {
        capture: true,
        once: true,
      })
      presses.get(element)?.(from)
    }, patience)
  })
  element.addEventListener('pointermove', ({ clientX, clientY }) => {
    if (Math.abs(clientX - from.x) > slack || Math.abs(clientY - from.y) > slack) giveUp()
  })
  for (const end of ['pointerup', 'pointercancel'] as const) element.addEventListener(end, giveUp)
  // The phone's own menu would cover the app's.
  element.addEventListener('contextmenu', (event) => presses.get(element) && event.preventDefault())
}

const swallow = (event: Event) => {
  event.preventDefault()
  event.stopPropagation()
}

/** `v-longpress="press"`: a finger that rests calls it with its place; without a function nothing happens. */
export const vLongpress: ObjectDirective<HTMLElement, Press | undefined> = {
  beforeMount(element, { value }) {
    presses.set(element, value)
    listen(element)
  },
  updated: (element, { value }) => void presses.set(element, value),
}
