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
  let changes = 0
  return {
    /** Gives a question to ask later: has nothing newer been asked? */
    begin(about?: unknown) {
      const own = Symbol()
      newest.set(about, own)
      return () => newest.get(about) === own
    },
    /** The phone knows of a change, its own or one that the server tells: answers under way may be older. */
    changed: () => void changes++,
    /** Asks again where that has happened meanwhile, but not for ever: what always changes is soon told again. */
    async upToDate<Answer>(ask: () => Promise<Answer>, isNewest = () => true) {
      for (let tries = 3; ; tries--) {
        const before = changes
        const answer = await ask()
        if (before === changes || tries === 1 || !isNewest()) return answer
      }
    },
  }
}
