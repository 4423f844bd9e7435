/** What the server was started with. */
export const settings = {
  /** Lets browser tests on this machine reach behind the screens. */
  testAids: false,
  /** The next check of a login is answered with "cannot tell". */
  loginStateUndecided: false,
  /** How long the review of an organisation takes. */
  reviewSeconds: Number(process.env.REVIEW_SECONDS ?? 20),
  /** How long the money of a payment is on its way: usually, by bank transfer, and when it is late. */
  paySeconds: { usual: 3, transfer: 8, late: 20 },
}
