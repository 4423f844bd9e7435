import { shallowRef } from 'vue'
import basic from './basic'

type Drawings = Record<string, string>

const unknown = 'M12 8.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 1 0 0-7z'
const more = shallowRef<Drawings>()
/** Where a page brings the drawings along, none of them comes late. */
export const keepDrawings = (drawings: Drawings) => (more.value = drawings)
let asked = false

/** The path to draw for a name. Most drawings come with the first one that is asked for; until then it is empty. */
export function drawingOf(name: string) {
  if (Object.hasOwn(basic, name)) return (basic as Drawings)[name]!
  if (more.value) return Object.hasOwn(more.value, name) ? more.value[name]! : unknown
  if (!asked) {
    asked = true
    import('./more').then(
      (module) => (more.value = module.default),
      () => (asked = false),
    )
  }
  return ''
}
