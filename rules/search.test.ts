import { expect, test } from 'vitest'
import { cutAt, isFoundBy, passes } from './search'

test.each([
  ['李 Ting', 'liting', false],
  ['Li Ting', 'liting', true],
  ['李婷', ' 李 婷', true],
  ['李婷', ' ', false],
])('%s is found by "%s": %s', (name, keyword, found) => expect(isFoundBy(name, keyword)).toBe(found))

test('no keyword leaves every name in a list, another one those that it finds', () => {
  expect([passes('李 婷', ' '), passes('李 婷', '李婷'), passes('李婷', '婷李')]).toEqual([true, true, false])
})

test.each([
  ['Abc aBC', 'abc', ['', 'Abc', ' ', 'aBC', '']],
  ['1.5(元)', '.5(', ['1', '.5(', '元)']],
  ['茶', '', ['茶']],
])('%s is cut at "%s"', (text, keyword, parts) => expect(cutAt(text, keyword)).toEqual(parts))
