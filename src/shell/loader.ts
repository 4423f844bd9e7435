import { shallowReactive } from 'vue'
import { storage } from '@/platform/storage'
import type { Key } from './localCache'
import { CallFailure } from './post'
import { questions } from './session'

export interface Loader {
  (): Promise<void>
  /** Where the phone keeps the answer for the next start. */
  keptAs?: Key
}

/** Loaders that the server has answered, and those whose last question has had no good answer. */
const answered = shallowReactive(new Set<Loader>())
const missing = shallowReactive(new Set<Loader>())

const firstPause = 3000

/**
 * Makes a loader that hands on the newest answer only and ends when that has come, or has failed to. Without one everything
 * stays as it was, `failText` is logged, and the phone asks again by itself, each time after a longer pause.
 */
export function loader<Data>(
  ask: () => Promise<Data>,
  take: (data: Data) => void,
  { keptAs, failText }: { keptAs?: Key; failText?: string } = {},
) {
  const asked = questions()
  let newest: Promise<void>
  function attempt(pause = firstPause) {
    const isNewest = asked.begin()
    newest = ask().then(
      (data) => {
        if (!isNewest()) return newest
        missing.delete(load)
        answered.add(load)
        take(data)
      },
      (error) => {
        if (failText) console.warn(failText, error)
        if (!isNewest()) return newest
        missing.add(load)
        setTimeout(() => missing.has(load) && isNewest() && attempt(pause * 2), pause)
      },
    )
    return newest
  }
  const load: Loader = () => {
    missing.delete(load)
    return attempt()
  }
  load.keptAs = keptAs
  return load
}

/** How far all that has been got which is loaded once for the person. */
export const loads = {
  /** The phone has an answer to each, if only that of an earlier run. Without it, an empty list says nothing. */
  isKnown: (...loaders: Loader[]) =>
    loaders.every((load) => answered.has(load) || (!!load.keptAs && storage.has(load.keptAs))),
  /** One of them could not be loaded. */
  isMissing: (...loaders: Loader[]) => loaders.some((load) => missing.has(load)),
  /** Waits for what somebody acts on next; fails as a call without an answer does. */
  async need(...loaders: Loader[]) {
    if (!loads.isKnown(...loaders)) await Promise.all(loaders.map((load) => load()))
    if (!loads.isKnown(...loaders)) throw new CallFailure()
  },
  /** Asks at once for all that could not be loaded. */
  loadMissing: () => missing.forEach((load) => load()),
  /** The person has signed out. */
  forget() {
    answered.clear()
    missing.clear()
  },
}
