import { expect, test, vi } from 'vitest'
import { isWebAddress, lastPart, runNamed, same, withQuery } from './addresses'

test.each([
  ['/pages/x/y', { orgCode: 'A1', shopCode: 'S9' }, '/pages/x/y?orgCode=A1&shopCode=S9'],
  ['/pages/x/y?a=1', { orgCode: 'A1' }, '/pages/x/y?a=1&orgCode=A1'],
  ['?page', { a: 1 }, '?page?a=1'],
  ['/pages/x/y', {}, '/pages/x/y?'],
  ['/pages/x/y?a=1', {}, '/pages/x/y?a=1&'],
  ['/pages/x/y', { a: undefined, b: null, c: '', d: 0, e: false }, '/pages/x/y?c=&d=0&e=false'],
])('%s with %o becomes %s', (url, params, expected) => expect(withQuery(url, params)).toBe(expected))

test('values arrive as they were given', () => {
  const values = { url: 'https://a.cn/?x=1&y=2#z', title: '100% 棉 + "麻"' }
  expect(Object.fromEntries(new URLSearchParams(withQuery('/p', values).slice(3)))).toEqual(values)
})

test.each([
  ['12', 12, true],
  ['9007199254740993', '9007199254740992', false],
  [0, '0', true],
  [undefined, undefined, false],
  [null, 'null', false],
  ['', '', false],
])('ids %o and %o: same is %s', (a, b, expected) => expect(same(a, b)).toBe(expected))

test.each([
  ['https://vemo.cn/a?b=1', true],
  ['HTTP://192.168.1.2:8080', true],
  ['/pages/index/index', false],
  ['//vemo.cn', false],
  ['https:///a', false],
  ['javascript:alert(1)//https://vemo.cn', false],
  [' javascript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['', false],
])('%s may be opened: %s', (text, expected) => expect(isWebAddress(text)).toBe(expected))

test.each([
  ['vemo-1.2.wgt', 'vemo-1.2.wgt'],
  ['../../data/a.db', 'a.db'],
  ['C:\\temp\\a.png', 'a.png'],
  ['a/..', ''],
  ['a/', ''],
])('the last part of %s is "%s"', (path, expected) => expect(lastPart(path)).toBe(expected))

test.each([
  ['refreshOrder', undefined, undefined],
  ['refreshOrder()', undefined, undefined],
  ["refreshOrder('A1')", undefined, 'A1'],
  ['refreshOrder("A 1")', undefined, 'A 1'],
  ["refreshOrder('')", undefined, ''],
  ['refreshOrder', 'A1', 'A1'],
])('%s with %o calls the function with %o', (call, argument, expected) => {
  const refreshOrder = vi.fn()
  expect(runNamed({ refreshOrder }, call, argument)).toBe(true)
  expect(refreshOrder).toHaveBeenCalledExactlyOnceWith(expected)
})

test.each([
  'missing()',
  'toString()',
  'title',
  'init();init()',
  'init(init())',
  "init('a','b')",
  "init('a",
  'table.init()',
  '',
])('%s calls nothing', (call) => {
  const init = vi.fn()
  expect(runNamed({ init, title: 'init' }, call)).toBe(false)
  expect(init).not.toHaveBeenCalled()
})
