const day = 24 * 60 * 60 * 1000
const toSeconds = (time: number) => Math.floor(time / 1000) * 1000

/** How long an offer still holds, to the second. Its end is a time without a zone: the phone's own. */
export const timeLeft = (expiryTime: string, now: number) =>
  toSeconds(new Date(expiryTime.replace(' ', 'T')).getTime()) - toSeconds(now)

/** Days are told while there are any. */
export const formatOf = (left: number) => (left >= day ? 'DD 天 HH:mm:ss' : 'HH:mm:ss')
