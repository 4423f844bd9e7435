import { session } from '@/shell/session'

/** Runs once at a time: who asks while it runs gets the same result, unless somebody else has signed in since. */
export function once<Result>(run: () => Promise<Result>) {
  let running: Promise<Result> | undefined
  let samePerson = () => false
  return () => {
    if (running && samePerson()) return running
    samePerson = session.begin()
    const begun = run().finally(() => {
      if (running === begun) running = undefined
    })
    running = begun
    return begun
  }
}
