import { shallowRef, type Ref } from 'vue'

interface Drag {
  index: number
  x: number
  y: number
  /** The tile under the finger, on which the dragged one would be dropped. */
  over?: number
}

/** A pointer has to leave the spot before it drags. */
const slack = 5
/** A finger that rests on a tile for so long picks it up; one that moves on before scrolls the page. */
const holdTime = 300

/** Tiles (elements with `data-index`) that are dragged onto each other. */
export function useTileDrag(container: Ref<HTMLElement | null>, drop: (from: number, to: number) => void) {
  const drag = shallowRef<Drag>()
  let start: PointerEvent | undefined
  let hold: ReturnType<typeof setTimeout>
  let dragged = false

  function tileAt({ clientX, clientY }: PointerEvent, except: number) {
    const tiles = [...container.value!.querySelectorAll<HTMLElement>('[data-index]')]
    const tile = tiles.find((tile) => {
      const { left, right, top, bottom } = tile.getBoundingClientRect()
      const within = left < clientX && clientX < right && top < clientY && clientY < bottom
      return within && Number(tile.dataset.index) !== except
    })
    return tile && Number(tile.dataset.index)
  }

  function lift(to: Drag) {
    dragged = true
    drag.value = to
  }
  function cancel() {
    clearTimeout(hold)
    start = drag.value = undefined
  }

  return {
    drag,
    /** Whether the last touch was a drag, and so no tap. */
    wasDrag: () => dragged,
    press(index: number, event: PointerEvent) {
      dragged = false
      if (!event.isPrimary) return
      start = event
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      if (event.pointerType === 'touch') hold = setTimeout(() => lift({ index, x: 0, y: 0 }), holdTime)
    },
    move(index: number, event: PointerEvent) {
      if (!start || !event.isPrimary) return
      const [x, y] = [event.clientX - start.clientX, event.clientY - start.clientY]
      if (!drag.value && Math.hypot(x, y) <= slack) return
      if (!drag.value && event.pointerType === 'touch') cancel()
      else lift({ index, x, y, over: tileAt(event, index) })
    },
    release() {
      const { index, over } = drag.value ?? {}
      cancel()
      if (index !== undefined && over !== undefined) drop(index, over)
    },
    cancel,
  }
}
