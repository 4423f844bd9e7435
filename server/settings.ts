/** What the server was started with. */
export const settings = {
  /** Lets browser tests on this machine reach behind the screens. */
  testAids: false,
}
