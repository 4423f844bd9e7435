/** Runs once at a time: who asks while it runs gets the same result. */
export function once<Result>(run: () => Promise<Result>) {
  let running: Promise<Result> | undefined
  return () => (running ??= run().finally(() => (running = undefined)))
}
