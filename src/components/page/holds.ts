import type { ObjectDirective } from 'vue'

const field = 'input, textarea'

/** How many layers lie over an element. */
const covered = new WeakMap<Element, number>()
function cover(element: HTMLElement, by: 1 | -1) {
  const layers = (covered.get(element) ?? 0) + by
  covered.set(element, layers)
  element.inert = layers > 0
}

/** All of a page but the layer, what the page says meanwhile, and what keeps a second quick tap from the layer. */
function* beside(layer: HTMLElement) {
  for (let part = layer; part.parentElement && !part.matches('.page'); part = part.parentElement)
    for (const other of part.parentElement.children)
      if (other !== part && other instanceof HTMLElement && !other.matches('[role=status], .shield'))
        yield other
}

function focusIn(layer: HTMLElement) {
  const box = layer.querySelector<HTMLElement>('[role=dialog], [role=menu]') ?? layer
  const target = box.querySelector<HTMLElement>(field) ?? box
  if (target === box) box.tabIndex = -1
  target.focus({ preventScroll: true })
  return layer.contains(document.activeElement)
}

let highest = 1000
/** `v-on-top` draws something over all that has opened before it. A page lays out its parts by flex, so they need no `position`. */
export const vOnTop = { mounted: (element: HTMLElement) => void (element.style.zIndex = `${++highest}`) }

const held = new WeakMap<HTMLElement, () => void>()

function hold(layer: HTMLElement) {
  vOnTop.mounted(layer)
  const from = document.activeElement
  // A menu over a field leaves it the focus: without the keyboard, the page would move under the menu.
  if (from?.matches(field) && layer.querySelector('[role=menu]')) return
  const others = [...beside(layer)]
  for (const other of others) cover(other, 1)
  // At once, so that phones open their keyboard; sheets are drawn a moment later.
  if (!focusIn(layer)) requestAnimationFrame(() => held.has(layer) && focusIn(layer))
  held.set(layer, () => {
    held.delete(layer)
    for (const other of others) cover(other, -1)
    // Not to a field, which would bring the keyboard up again, nor to a page that is no longer on top.
    if (from instanceof HTMLElement && from.matches('.page.top *') && !from.matches(field))
      from.focus({ preventScroll: true })
  })
}
const release = (layer: HTMLElement) => held.get(layer)?.()

/**
 * `v-holds` stands at what opens over a page: it lies on top, the focus goes there, and back when it closes, and the rest of the
 * page takes neither taps nor focus meanwhile. Where it is always drawn, the value says whether it is open.
 */
export const vHolds: ObjectDirective<HTMLElement, boolean | undefined> = {
  mounted: (layer, { value = true }) => value && hold(layer),
  updated(layer, { value = true }) {
    if (value !== held.has(layer)) (value ? hold : release)(layer)
  },
  beforeUnmount: release,
}
