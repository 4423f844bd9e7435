import { whenIdle } from './idle'
import { wait } from './wait'

/** Fetches all files of the build when the phone is idle, and takes over a newer build at the next start. */
export function keepBuild() {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  whenIdle(() => void navigator.serviceWorker.register('/service-worker.js').catch(() => {}))
}

const registration = async () => navigator.serviceWorker?.getRegistration().catch(() => undefined)

/**
 * Fetches all files of a newer build, if the server has one; tells whether it is ready for the next start. Where no files are
 * kept, each start takes what the server has.
 */
export async function fetchNextBuild() {
  const kept = await registration()
  await kept?.update().catch((error) => console.warn('could not look for a newer build', error))
  const next = kept?.installing
  if (next) await new Promise((resolve) => next.addEventListener('statechange', resolve, { once: true }))
  return !kept || !!kept.waiting
}

/** Lets a newer build that is already on the phone take over; tells whether it has. Otherwise the old one goes on. */
export async function takeOverBuild() {
  // What comes from the server itself is the newest.
  if (!navigator.serviceWorker?.controller) return false
  const waiting = (await registration())?.waiting
  if (!waiting) return false
  // The old build may still be busy with this page. Asked only once, the browser can let the new one wait for a minute.
  const asking = setInterval(() => waiting.postMessage('takeOver'), 100)
  const hasChanged = new Promise<boolean>((resolve) =>
    navigator.serviceWorker.addEventListener('controllerchange', () => resolve(true), { once: true }),
  )
  const isTaken = await Promise.race([hasChanged, wait(5000).then(() => false)])
  clearInterval(asking)
  return isTaken
}
