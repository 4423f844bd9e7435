import { createHash, randomBytes, randomInt } from 'node:crypto'

/** A text nobody can guess, safe in addresses; 16 bytes where people see it. */
export const secret = (bytes = 32) => randomBytes(bytes).toString('base64url')
export const hash = (text: string) => createHash('sha256').update(text).digest('hex')
export const digits = (length: number) => Array.from({ length }, () => randomInt(10)).join('')

/** A short number that nobody has yet. */
export function freeDigits(length: number, isTaken: (drawn: string) => unknown): string {
  const drawn = digits(length)
  return isTaken(drawn) ? freeDigits(length, isTaken) : drawn
}

let lastNo = 0n

/** The number of a new record: 18 digits that begin with the time. No two are the same. */
export function newNo() {
  const drawn = BigInt(`${Date.now()}${digits(5)}`)
  lastNo = drawn > lastNo ? drawn : lastNo + 1n
  return String(lastNo)
}

/** Names folders and databases on the phone, and must never be taken for a number. */
export const newImUserId = () => `im${newNo()}`

let lastId = 0

/** The number of a new record that phones take for a number: it begins with the time. No two are the same. */
export function newId() {
  lastId = Math.max(lastId + 1, Date.now() * 100)
  return lastId
}
