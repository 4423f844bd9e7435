import { getFullDate } from '@rules/dates'

/** Unix seconds. */
export const now = () => Math.floor(Date.now() / 1000)

/** A moment as people read it, such as 2026-03-09 08:05. */
export const timeText = (seconds = now()) => getFullDate(new Date(seconds * 1000))
