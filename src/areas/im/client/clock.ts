/** By how many seconds the service's clock is ahead of the phone's. */
let ahead = 0
const aheadAt = (time: number) => time - Math.floor(Date.now() / 1000)
export const setServiceTime = (time: number) => void (ahead = aheadAt(time))
/** For a phone without a connection: the service's clock has shown this time before, so it is later by now. */
export const notePastTime = (time: number) => void (ahead = Math.max(ahead, aheadAt(time)))

/** Unix seconds, by the clock that gives messages their time. */
export const serviceTime = () => Math.floor(Date.now() / 1000) + ahead
