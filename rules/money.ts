import { Decimal } from 'decimal.js'

/** A missing amount counts as 0. */
type Amount = Decimal | number | string | null | undefined

// Wide enough that no amount of money is ever rounded or printed with an exponent.
const Exact = Decimal.clone({ precision: 64, toExpPos: 64, toExpNeg: -64 })
const decimal = (value: Amount) => new Exact(value ?? 0)

/** Exact arithmetic for money. Results print in full without trailing zeros: 12.50 times 2 is 25. */
export const $decimalMath = {
  decimal,
  add: (...amounts: Amount[]) => amounts.map(decimal).reduce((sum, amount) => sum.plus(amount), decimal(0)),
  multiply: (a: Amount, b: Amount) => decimal(a).times(decimal(b)),
  round: (amount: Amount, places: number) => decimal(amount).toDecimalPlaces(places),
}

/** What amounts make together, and what several pieces cost: as they are kept and sent, in yuan to the fen. */
export const sumOf = (...amounts: Amount[]) => $decimalMath.add(...amounts).toNumber()
export const costOf = (price: Amount, count: number) => $decimalMath.multiply(price, count).toNumber()
