import { afterAll, beforeAll, expect, test } from 'vitest'
import { clearRecords, closeDatabase, openDatabase } from './database'
import { wordIndex, type Marks, type Placed } from './words'

const index = wordIndex('testWords')
beforeAll(() => openDatabase())
afterAll(closeDatabase)

const placed = (text: string, rank: number, ...marks: string[]): Placed => ({ text, rank, marks })
const find = (keyword: string, ...marks: Marks) => index.find({ keyword, marks }, false, 10, 0)

test('texts are found by any part of them, sorted by rank, also after changes', () => {
  const texts = [
    placed('碧螺春 Gift礼盒 250克', 8850, 'a', 'b'),
    placed('洞庭碧螺春茶', 900, 'a'),
    placed('螺春碧玉 gift', 12_000, 'a'),
    placed('大佛龙井', 2 ** 31 - 1, 'b'),
  ]
  texts.forEach((text, seq) => index.set(seq + 1, undefined, text))
  const cases: [keyword: string, marks: Marks, found: number[]][] = [
    ['碧螺春', ['a'], [2, 1]],
    ['螺春', ['a'], [2, 1, 3]],
    ['碧螺春 礼盒', ['a'], [1]],
    ['GIF 25', ['a'], [1]],
    ['玉', ['a'], [3]],
    ['碧春', ['a'], []],
    ['"碧螺* OR', ['a'], []],
    ['', ['a'], [2, 1, 3]],
    ['', ['b'], [1, 4]],
    ['a', ['b'], []],
    ['', [[['a', 'b'], 'c']], [1]],
    ['', ['a', [['b'], 'a']], [2, 1, 3]],
    ['碧 '.repeat(5000), ['a'], [2, 1, 3]],
    [' ', ['b'], [1, 4]],
    ['😀+', ['a'], []],
    // What a phone sends as a mark adds nothing to the question.
    ['', ['x") OR marks : ("a'], []],
    ['', ['a"'], []],
    ['', ['a b'], []],
    ['', [['a"', 'b']], [1, 4]],
  ]
  for (const [keyword, marks, found] of cases)
    expect([keyword, find(keyword, ...marks)]).toEqual([keyword, found])
  const jade = { keyword: '碧', marks: ['a'] }
  expect(index.find(jade, true, 1, 1)).toEqual([1])
  expect([index.count(jade, 9), index.count(jade, 2)]).toEqual([3, 2])
  const either = { marks: [['a', 'b']], instead: (word: string) => (word === '绿茶' ? ['b', 'c'] : []) }
  const sold = { 绿茶: [1, 4], '绿茶 龙井': [4], 'Gift 绿茶': [1], '绿茶 红茶': [] }
  for (const [keyword, found] of Object.entries(sold))
    expect([keyword, index.find({ ...either, keyword }, false, 10, 0)]).toEqual([keyword, found])

  index.set(1, texts[0], placed('铁观音', 1, 'a'))
  expect([find('碧螺春', 'a'), find('', 'a')]).toEqual([[2], [1, 2, 3]])
  clearRecords()
  expect(find('', 'a')).toEqual([])
  index.set(1, undefined, texts[0]!)
  expect(find('碧螺春', 'a')).toEqual([1])
})
