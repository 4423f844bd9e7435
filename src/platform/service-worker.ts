/** Fetches all files of the build when the phone is idle, and takes over a newer build at the next start. */
export function keepBuild() {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  const idle = window.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 3000))
  idle(() => void navigator.serviceWorker.register('/service-worker.js').catch(() => {}))
}

/** Lets a newer build that is already on the phone take over; tells whether there is one. */
export async function takeOverBuild() {
  const waiting = (await navigator.serviceWorker?.getRegistration().catch(() => undefined))?.waiting
  if (!waiting) return false
  await new Promise((resolve) => {
    navigator.serviceWorker.addEventListener('controllerchange', resolve, { once: true })
    waiting.postMessage('takeOver')
  })
  return true
}
