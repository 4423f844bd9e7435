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

function press({ currentTarget, clientX: x, clientY: y, isPrimary, timeStamp }: PointerEvent) {
  const element = currentTarget as HTMLElement
  if (!isPrimary || !presses.get(element)) return
  let waits = true
  const timer = setTimeout(tell, patience)
  function tell() {
    waits = false
    // What the finger ends with is no tap any more.
    addEventListener('click', swallow, { capture: true, once: true })
    addEventListener('pointerdown', () => removeEventListener('click', swallow, true), {
      capture: true,
      once: true,
    })
    presses.get(element)?.({ x, y })
  }

  // Listened to only while a finger is there: lists have many rows.
  const over = new AbortController()
  const giveUp = () => {
    clearTimeout(timer)
    over.abort()
  }
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (Math.abs(clientX - x) > slack || Math.abs(clientY - y) > slack) giveUp()
  }
  const lift = (up: PointerEvent) => {
    giveUp()
    // A busy phone hears late of a finger that has rested for long enough.
    if (waits && up.timeStamp - timeStamp >= patience) tell()
  }
  element.addEventListener('pointermove', move, over)
  element.addEventListener('pointerup', lift, over)
  for (const end of ['pointerdown', 'pointercancel'] as const) element.addEventListener(end, giveUp, over)
}

/** The phone's own menu would cover the app's. */
const keepAway = (event: Event) => presses.get(event.currentTarget as Element) && event.preventDefault()

const swallow = (event: Event) => {
  event.preventDefault()
  event.stopPropagation()
}

/** `v-longpress="press"`: a finger that rests calls it with its place; without a function nothing happens. */
export const vLongpress: ObjectDirective<HTMLElement, Press | undefined> = {
  beforeMount(element, { value }) {
    presses.set(element, value)
    element.addEventListener('pointerdown', press)
    element.addEventListener('contextmenu', keepAway)
  },
  updated: (element, { value }) => void presses.set(element, value),
}
