/** The messages that are being sent right now, by ID. */
export const underWay = new Set<string>()

/** By conversation, the message that was handed to the service last. */
export const handed = new Map<string, Promise<unknown>>()
