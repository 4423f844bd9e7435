import { wait } from './wait'

const mostTries = 3
const pause = 5000

/** Tries again after a pause where something has failed, as networks come and go. Tells whether it has worked. */
export async function retry(attempt: () => Promise<boolean>) {
  for (let tries = 1; !(await attempt()); tries++) {
    if (tries === mostTries) return false
    await wait(pause)
  }
  return true
}
