import { expect, test } from 'vitest'
import { formatOf, timeLeft } from './offerTime'

const now = new Date(2027, 0, 8, 12, 30, 0, 999).getTime()
test.each([
  ['2027-01-09 12:30', 24 * 3600, 'DD 天 HH:mm:ss'],
  ['2027-01-09 12:29:59', 24 * 3600 - 1, 'HH:mm:ss'],
  ['2027-01-08 12:30', 0, 'HH:mm:ss'],
  ['2027-01-08 12:00', -1800, 'HH:mm:ss'],
])('an offer until %s holds %d seconds more', (expiryTime, seconds, format) => {
  const left = timeLeft(expiryTime, now)
  expect([left, formatOf(left)]).toEqual([seconds * 1000, format])
})
