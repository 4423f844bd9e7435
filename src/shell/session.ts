let number = 0

/**
 * Who is signed in, told apart by a number that rises at each sign-out. What began under an older number
 * (a request, a timer, database work) must write nothing.
 */
export const session = {
  /** Gives a question to ask later: is the same person still signed in? */
  begin() {
    const begun = number
    return () => begun === number
  },
  end() {
    number++
  },
}

/**
 * For what is asked of the server again and again: only the answer to the newest question counts. `about` tells
 * apart what different questions are about.
 */
export function questions() {
  const newest = new Map<unknown, symbol>()
  return {
    /** Gives a question to ask later: has nothing newer been asked? */
    begin(about?: unknown) {
      const own = Symbol()
      newest.set(about, own)
      return () => newest.get(about) === own
    },
  }
}
