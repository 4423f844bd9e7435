/** By how many seconds the service's clock is ahead of the phone's. */
let ahead = 0
export const setServiceTime = (time: number) => void (ahead = time - Math.floor(Date.now() / 1000))

/** Unix seconds, by the clock that gives messages their time. */
export const serviceTime = () => Math.floor(Date.now() / 1000) + ahead
