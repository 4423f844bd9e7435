import { describe, expect, test } from 'vitest'
import { tabsFor, withPart, withTab, type OrderFilter } from './filter'

const paid: OrderFilter = { main: 2, sub: -2, state: 500, payState: 1 }

describe('which quick orders a list shows', () => {
  test('the codes for received orders mean the opposite to buyers and sellers', () => {
    const received = (role: 'person' | 'seller') =>
      tabsFor(role)[2]!.parts.map(({ label, state }) => [label, state])
    expect(received('person')).toContainEqual(['已收货(已付款)', 900])
    expect(received('seller')).toContainEqual(['已收货(未付款)', 900])
  })

  test('a part keeps what was asked about paying, unless it says so itself', () => {
    const [, underWay, received] = tabsFor('person')
    expect(withPart(paid, underWay!.parts[1]!)).toEqual({ main: 2, sub: 1, state: 0, payState: 1 })
    expect(withPart(paid, received!.parts[1]!).payState).toBe('')
  })

  test.each([
    [3, false, ''],
    [4, false, ''],
    [3, true, ''],
    [4, true, 1],
  ])('tab %i, of one buyer or seller: %s, asks "%s" about paying', (code, ofOne, payState) => {
    expect(withTab(paid, tabsFor('person', ofOne)[code - 1]!, ofOne).payState).toBe(payState)
  })
})
