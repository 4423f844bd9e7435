import { chinaTime } from '@rules/dates'

let since = 0

/** Unix seconds. */
export const now = () => Math.floor(Date.now() / 1000) - since

/** Does something as if it had been done so many seconds ago. */
export function ago<Result>(seconds: number, work: () => Result) {
  since = seconds
  try {
    return work()
  } finally {
    since = 0
  }
}

/** A moment as people read it, such as 2026-03-09 08:05; wherever the server stands, by China's clock. */
export const timeText = (seconds = now()) => chinaTime(new Date(seconds * 1000))
/** The day of what can be done so often a day. */
export const dayText = () => timeText().slice(0, 10)
