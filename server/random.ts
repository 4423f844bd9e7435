import { createHash, randomBytes, randomInt } from 'node:crypto'

/** A text nobody can guess, safe in addresses. */
export const secret = () => randomBytes(32).toString('base64url')
export const hash = (text: string) => createHash('sha256').update(text).digest('hex')
export const digits = (length: number) => Array.from({ length }, () => randomInt(10)).join('')

/** The number of a new record: 18 digits that begin with the time. */
export const newNo = () => `${Date.now()}${digits(5)}`
