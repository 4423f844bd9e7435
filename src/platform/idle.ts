/** Runs something that nobody waits for once the phone has nothing else to do. */
export function whenIdle(run: () => void) {
  if ('requestIdleCallback' in window) window.requestIdleCallback(run)
  // Not every browser tells.
  else setTimeout(run, 3000)
}
