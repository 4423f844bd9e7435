import { wait } from '../wait'

/**
 * The state of each entry that the app has in the browser's history. Every open page has one entry; one more lies below
 * the root page, so that Back on the root asks the page first.
 */
export interface Entry {
  position: number
  handed?: Handed
}
/** What a page is given beside its address: query fields that stay out of it, and a record. */
export interface Handed {
  secret?: Record<string, string>
  given?: unknown
  /** A link from outside has opened the page. */
  linked?: boolean
}

/** The entry at which the browser stands; none before the first page of a window. */
export const entry = () => history.state as Entry | null
export const here = () => entry()!.position

const next = (target: EventTarget, name: string) =>
  new Promise<Event>((resolve) => target.addEventListener(name, resolve, { once: true }))

/** Walks to an entry of the history; false when the browser has dropped it. */
export async function walkTo(position: number) {
  let [tries, loads] = [0, 0]
  while (here() !== position && tries < 3 && loads < history.length) {
    const arrival = next(window, 'popstate')
    const webLoads = [...document.querySelectorAll('iframe')].map((web) => next(web, 'load'))
    if (!travel(position - here())) break
    const move = await Promise.race([arrival, ...webLoads, wait(1000)])
    if (move?.type === 'load') {
      // Only a web page in a frame has gone a step back, unless it was still loading.
      loads++
      await Promise.race([arrival, wait(100)])
    } else tries++
  }
  return here() === position
}

/**
 * Counts the app's own entries where the browser can: web pages in a frame put others between them. Gives false where
 * no step is left.
 */
function travel(steps: number) {
  if (!window.navigation) {
    history.go(steps)
    return true
  }
  const at = navigation.currentEntry!.index
  const to = navigation.entries()[Math.max(0, at + steps)]
  if (!to || to.index === at) return false
  const { committed, finished } = navigation.traverseTo(to.key)
  // Called off by another walk, it is no failure.
  void Promise.allSettled([committed, finished])
  return true
}
