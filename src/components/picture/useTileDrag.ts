import { shallowRef, type Ref } from 'vue'

interface Drag {
  index: number
  x: number
  y: number
  /** The tile under the finger, on which the dragged one would be dropped. */
  over?: number
}

/** A finger has to leave the spot before it drags. */
const slack = 5

/** Tiles (elements with `data-index`) that are dragged onto each other. */
export function useTileDrag(container: Ref<HTMLElement | null>, drop: (from: number, to: number) => void) {
  const drag = shallowRef<Drag>()
  let start: PointerEvent | undefined
  let moved = false

  function tileAt({ clientX, clientY }: PointerEvent, except: number) {
    const tiles = [...container.value!.querySelectorAll<HTMLElement>('[data-index]')]
    const tile = tiles.find((tile) => {
      const { left, right, top, bottom } = tile.getBoundingClientRect()
      const within = left < clientX && clientX < right && top < clientY && clientY < bottom
      return within && Number(tile.dataset.index) !== except
    })
    return tile && Number(tile.dataset.index)
  }

  return {
    drag,
    /** Whether the last touch was a drag, and so no tap. */
    wasDrag: () => moved,
    press(event: PointerEvent) {
      moved = false
      if (!event.isPrimary) return
      start = event
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
    },
    move(index: number, event: PointerEvent) {
      if (!start || !event.isPrimary) return
      const [x, y] = [event.clientX - start.clientX, event.clientY - start.clientY]
      moved ||= Math.hypot(x, y) > slack
      if (moved) drag.value = { index, x, y, over: tileAt(event, index) }
    },
    release() {
      const { index, over } = drag.value ?? {}
      if (index !== undefined && over !== undefined) drop(index, over)
      start = drag.value = undefined
    },
  }
}
