import '@/test-phone'
import { expect, test } from 'vitest'
import {
  addSpec,
  addValue,
  moveValue,
  removeSpec,
  removeValue,
  renameSpec,
  renameValue,
  withAll,
  withGroupPicture,
  type Kinds,
} from './specs'

const none: Kinds = { goodsSpecs: [], goodsSkus: [] }
const keys = ({ goodsSkus }: Kinds) => goodsSkus.map(({ skuAttrs }) => String(skuAttrs)).join(' ')
const fill = (kinds: Kinds, name: string, ...values: string[]) =>
  values.reduce((filled, value) => addValue(filled, name, value), kinds)
const price = (kinds: Kinds): Kinds => ({ ...kinds, goodsSkus: withAll(kinds, {}, { skuSellPrice: '9' }) })
/** The kinds that still have a price. */
const priced = ({ goodsSkus }: Kinds) =>
  goodsSkus.flatMap(({ skuAttrs, skuSellPrice }) => (skuSellPrice ? String(skuAttrs) : [])).join(' ')

const sort = (kinds: Kinds) => moveValue(kinds, kinds.goodsSpecs[0]!.specName, 0, -1)
const two = price(sort(fill(addSpec(fill(addSpec(none, 'A'), 'A', 'a1', 'a2'), 'B'), 'B', 'b1', 'b2')))

test('a further value adds its kinds at the end, and a move sorts them all', () => {
  const third = addValue(two, 'B', 'b3')
  expect(keys(third)).toBe('a1,b1 a1,b2 a2,b1 a2,b2 a1,b3 a2,b3')
  expect(priced(third)).toBe('a1,b1 a1,b2 a2,b1 a2,b2')
  expect(keys(moveValue(third, 'B', 0, 1))).toBe('a1,b2 a1,b1 a1,b3 a2,b2 a2,b1 a2,b3')
  expect(keys(sort(third))).toBe('a1,b1 a1,b2 a1,b3 a2,b1 a2,b2 a2,b3')
})

test('prices stay with a kind through renames and the loss of others, and go where all kinds are new', () => {
  const cases: [change: (kinds: Kinds) => Kinds, keys: string, keeps: boolean][] = [
    [(kinds) => renameValue(kinds, 'A', 'a1', 'x'), 'x,b1 x,b2 a2,b1 a2,b2', true],
    [(kinds) => renameSpec(kinds, 'A', 'X'), 'a1,b1 a1,b2 a2,b1 a2,b2', true],
    [(kinds) => removeValue(kinds, 'B', 'b1'), 'a1,b2 a2,b2', true],
    [(kinds) => removeValue(removeValue(kinds, 'B', 'b1'), 'B', 'b2'), 'a1 a2', false],
    [(kinds) => removeSpec(kinds, 'A'), 'b1 b2', false],
    [(kinds) => addSpec(kinds, 'C'), 'a1,b1 a1,b2 a2,b1 a2,b2', false],
    [(kinds) => removeSpec(removeSpec(kinds, 'A'), 'B'), '', false],
  ]
  for (const [change, expected, keeps] of cases) {
    const changed = change(two)
    expect([keys(changed), priced(changed)]).toEqual([expected, keeps ? expected : ''])
  }
})

test('what would give two kinds one key, or too many, is refused', () => {
  const comma = fill(addSpec(fill(addSpec(none, 'A'), 'A', 'a', 'a,b'), 'B'), 'B', 'c')
  const full = fill(addSpec(none, 'A'), 'A', ...'0123456789')
  const cases: [change: () => unknown, fault: string][] = [
    [() => addValue(comma, 'B', 'b,c'), '不同规格'],
    [() => addValue(full, 'A', 'x'), '规格值最多创建10个'],
    [() => addValue(two, 'A', 'a1'), '选项名称已存在!'],
    [() => renameValue(two, 'A', 'a1', 'a2'), '选项名称已存在!'],
    [() => addValue(two, 'Z', 'z'), '规格名称未找到!'],
    [() => addSpec(two, 'A'), '此规格名称已经存在'],
    [() => addSpec(addSpec(two, 'C'), 'A'), '最多只能创建3个'],
    [() => renameSpec(two, 'A', 'B'), '规格属性名称已存在!'],
  ]
  for (const [change, fault] of cases) expect(change).toThrow(fault)
})

test('the kinds with the chosen values change, and those of a group get its picture', () => {
  const chosen = { ...two, goodsSkus: withAll(two, { B: 'b2' }, { skuSellPrice: 0 }) }
  expect(priced(chosen)).toBe('a1,b1 a2,b1')
  const pictured = withGroupPicture(two, 'a2', 'tin.jpg')
  expect(pictured.goodsSkus.map(({ imgUrl }) => imgUrl)).toEqual(['', '', 'tin.jpg', 'tin.jpg'])
  expect(addValue(pictured, 'B', 'b3').goodsSpecs[0]!.specValues[1]!.imgUrl).toBe('tin.jpg')
})
