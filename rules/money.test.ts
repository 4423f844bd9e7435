import { expect, test } from 'vitest'
import { $decimalMath as math } from './money'

test.each([
  [math.multiply('1.10', 3), '3.3'],
  [math.multiply('12.50', 2), '25'],
  [math.multiply('12345678901.25', 9999999999), '123456789000154321098.75'],
  [math.multiply(null, 3), '0'],
  [math.add(0.1, 0.2), '0.3'],
  [math.add('12.5', undefined, math.multiply(3, 10)), '42.5'],
  [math.add(), '0'],
  [math.add('1e30', 1), '1000000000000000000000000000001'],
  [math.round(1.005, 2), '1.01'],
  [math.round('2.999', 2), '3'],
])('prints %s as %s', (result, expected) => expect(String(result)).toBe(expected))
