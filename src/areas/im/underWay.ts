/** The messages that are being sent right now, by ID. */
export const underWay = new Set<string>()
