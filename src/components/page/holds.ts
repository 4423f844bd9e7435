import type { ObjectDirective } from 'vue'

const field = 'input, textarea'

/** All of a page but the layer, what the page says meanwhile, and what keeps a second quick tap from the layer. */
function* beside(layer: HTMLElement) {
  for (let part = layer; part.parentElement && !part.matches('.page'); part = part.parentElement)
    for (const other of part.parentElement.children)
      if (other !== part && other instanceof HTMLElement && !other.matches('[role=status], .shield'))
        yield other
}

/** How each open layer closes, the newest last. */
const held = new Map<HTMLElement, () => void>()
const pageOf = (layer: Element) => layer.closest('.page') ?? document.body
const covered = new WeakMap<Element, HTMLElement[]>()

/** Only the newest layer of a page takes taps, also where it has come late, over another one. */
function cover(page: Element) {
  const newest = [...held.keys()].findLast((layer) => pageOf(layer) === page)
  const others = newest ? [...beside(newest)] : []
  for (const other of covered.get(page) ?? []) other.inert = false
  for (const other of others) other.inert = true
  covered.set(page, others)
}

function focusIn(layer: HTMLElement) {
  const box = layer.querySelector<HTMLElement>('[role=dialog], [role=menu]') ?? layer
  // A note below other things to tap is for who taps it: the keyboard would come up over them.
  const first = box.querySelector<HTMLElement>(`:is(${field}, button:enabled):not(header *)`)
  const target = first?.matches(field) ? first : box
  if (target === box) box.tabIndex = -1
  target.focus({ preventScroll: true })
  return layer.contains(document.activeElement)
}

let highest = 1000
/** `v-on-top` draws something over all that has opened before it. A page lays out its parts by flex, so they need no `position`. */
export const vOnTop = { mounted: (element: HTMLElement) => void (element.style.zIndex = `${++highest}`) }

function hold(layer: HTMLElement) {
  vOnTop.mounted(layer)
  const from = document.activeElement
  // A menu over a field leaves it the focus: without the keyboard, the page would move under the menu.
  if (from?.matches(field) && layer.querySelector('[role=menu]')) return
  const page = pageOf(layer)
  held.set(layer, () => {
    held.delete(layer)
    cover(page)
    // Not to a field, which would bring the keyboard up again, nor to a page that is no longer on top.
    if (from instanceof HTMLElement && from.matches('.page.top *') && !from.matches(field))
      from.focus({ preventScroll: true })
  })
  cover(page)
  // At once, so that phones open their keyboard; sheets are drawn a moment later.
  if (!focusIn(layer)) requestAnimationFrame(() => held.has(layer) && focusIn(layer))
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
