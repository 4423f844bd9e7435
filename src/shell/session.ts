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
