/** A sum among facts, as `PriceText` has it: `open` while a price is still to be named. */
export const sumText = (money: number | string, open?: boolean, sign = '¥') =>
  open && !Number(money) ? '面议' : `${sign}${money}${open ? ' 起' : ''}`
