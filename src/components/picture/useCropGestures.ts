import { ref, shallowRef } from 'vue'
import { covers, pinched, pulledBack, type Box, type Picture } from './cropGeometry'

type Point = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>

const distance = ([one, other]: Point[]) =>
  Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY)

/** Fingers, or the mouse, move and scale a picture under a frame, which it always fills. */
export function useCropGestures() {
  const picture = shallowRef<Picture>()
  const frame = shallowRef<Box>()
  /** Whether the picture is led by a finger; else it glides to where it belongs. */
  const held = ref(false)

  const touches = new Map<number, Point>()
  /** What the fingers do; a finger that is left over from a pinch does nothing. */
  let follow: ((points: Point[]) => void) | undefined
  let settle = () => {}

  function startMove([start]: Point[]) {
    const { x, y } = picture.value!
    follow = ([now]) => {
      const [dx, dy] = [now!.clientX - start!.clientX, now!.clientY - start!.clientY]
      picture.value = { ...picture.value!, x: x + dx, y: y + dy }
    }
    settle = () => (picture.value = pulledBack(picture.value!, frame.value!))
  }

  function startPinch(start: Point[]) {
    // The first finger may have moved the picture already.
    settle()
    const before = picture.value!
    follow = (now) => {
      const scale = pinched(before, before.scale, distance(now) - distance(start))
      picture.value = { ...before, scale }
    }
    settle = () => {
      if (!covers(picture.value!, frame.value!)) picture.value = before
    }
  }

  function press(event: PointerEvent) {
    if (!frame.value || touches.size === 2) return
    ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
    touches.set(event.pointerId, event)
    held.value = true
    const points = [...touches.values()]
    points.length === 2 ? startPinch(points) : startMove(points)
  }

  function move(event: PointerEvent) {
    if (!touches.has(event.pointerId)) return
    touches.set(event.pointerId, event)
    follow?.([...touches.values()])
  }

  function release(event: PointerEvent) {
    if (!touches.delete(event.pointerId) || !follow) return
    follow = undefined
    held.value = false
    settle()
  }

  function wheel(event: WheelEvent) {
    if (!frame.value || touches.size) return
    const scale = pinched(picture.value!, picture.value!.scale, -event.deltaY)
    const next = { ...picture.value!, scale }
    if (covers(next, frame.value)) picture.value = next
  }

  return { picture, frame, held, press, move, release, wheel }
}
