import { expect, test } from 'vitest'
import { $util } from './util'

test.each([
  ['广东省,深圳市,南山区', ',', '-', '广东省-深圳市-南山区'],
  ['a(b)*(b)', '(b)', '$&', 'a$&*$&'],
  [undefined, 'a', 'b', ''],
  [null, 'a', 'b', ''],
])('in %s, "%s" becomes "%s": %s', (text, search, replacement, expected) =>
  expect($util.replaceAll(text, search, replacement)).toBe(expected),
)

class Goods {
  skus = [{ price: 1, since: new Date(5) }]
  total() {
    return this.skus.length
  }
}

test('a clone shares nothing and keeps its classes', () => {
  const goods = new Goods()
  const copy = $util.clone(goods)
  expect(copy).toStrictEqual(goods)
  expect(copy.total()).toBe(1)
  expect(copy.skus[0]).not.toBe(goods.skus[0])
  expect(copy.skus[0]!.since).not.toBe(goods.skus[0]!.since)
  expect($util.clone([null, undefined, 'a'])).toStrictEqual([null, undefined, 'a'])
})

test('a deep clone is plain, holds inherited fields and shares dates', () => {
  const goods = Object.assign(Object.create({ shop: { name: '茶' } }), { skus: [{ since: new Date(5) }] })
  const copy = $util.deepClone(goods)
  expect(copy).toStrictEqual({ shop: { name: '茶' }, skus: [{ since: new Date(5) }] })
  expect(copy.shop).not.toBe(goods.shop)
  expect(copy.skus).not.toBe(goods.skus)
  expect(copy.skus[0].since).toBe(goods.skus[0].since)
})

test.each([
  [true, 'boolean'],
  [1, 'number'],
  ['', 'string'],
  [() => 1, 'function'],
  [[], 'array'],
  [new Date(), 'date'],
  [/a/, 'regExp'],
  [undefined, 'undefined'],
  [null, 'null'],
  [new Goods(), 'object'],
  [new Map(), undefined],
])('%o is of the type %s', (value, expected) => expect($util.judgeType(value)).toBe(expected))

test.each([
  [
    { b: 3, c: 4 },
    { a: 1, b: 3, c: 4 },
  ],
  [undefined, { a: 1, b: 2 }],
  [null, { a: 1, b: 2 }],
  ['', { a: 1, b: 2 }],
  ['undefined', { a: 1, b: 2 }],
])('%o laid over a record', (source, expected) => {
  const target = { a: 1, b: 2 }
  expect($util.mergeJson(target, source)).toBe(target)
  expect(target).toEqual(expected)
})

test('copyObj fills known fields only', () => {
  const target = { a: 1, b: 2 }
  expect($util.copyObj(target, { a: 5, c: 6, toString: 7 })).toBe(target)
  expect(target).toEqual({ a: 5, b: 2 })
})

test.each([
  [[undefined, null, '', 0, false, []], true],
  [['0', 'a', 1, true, [1], {}], false],
])('%o: each is empty, %s', (values, expected) => {
  for (const value of values) expect($util.checkEmpty(value)).toBe(expected)
})

test.each([
  [[], []],
  [[['红', '蓝']], ['红', '蓝']],
  [
    [['红', '蓝'], ['大', '小'], ['棉']],
    [
      ['红', '大', '棉'],
      ['红', '小', '棉'],
      ['蓝', '大', '棉'],
      ['蓝', '小', '棉'],
    ],
  ],
  [[['红'], []], []],
])('the combinations of %j', (lists, expected) =>
  expect($util.calcDescartes<string>(lists)).toEqual(expected),
)
