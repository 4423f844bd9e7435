import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  afterCommit,
  closeDatabase,
  collection,
  eachAlone,
  evenIfRefused,
  openDatabase,
  schema,
  sql,
  transaction,
} from './database'

interface Letter {
  id: string
  owner: string
  read: boolean
}

// A kind may be called like a word of SQL.
const letters = collection<Letter>('group', 'id')
schema('CREATE TABLE IF NOT EXISTS stamp (letter TEXT, worth INTEGER)')
const folder = mkdtempSync(path.join(tmpdir(), 'vemo-test-'))
const ids = (list: readonly Letter[]) => list.map((letter) => letter.id).join('')

beforeEach(() => {
  openDatabase(folder)
  for (const id of 'abcdef') letters.add({ id, owner: id < 'f' ? 'me' : 'you', read: id < 'c' })
})
afterEach(() => {
  closeDatabase()
  rmSync(folder, { recursive: true })
})

test('records are found by their fields, in the order in which they were added', () => {
  letters.change('a', { read: false })
  letters.remove('d')
  expect(ids(letters.filter({ owner: 'me', read: false }))).toBe('ace')
  expect(letters.find({ owner: 'you' })).toEqual({ id: 'f', owner: 'you', read: false })
  expect([letters.count(), letters.count({ read: true }), letters.count({ owner: undefined })]).toEqual([
    5, 1, 0,
  ])
  expect(() => letters.filter({ "id') OR (1": 1 } as object)).toThrow('Not the fields')
  expect(ids(letters.newest({ owner: 'me' }, 2))).toBe('ec')
  expect(ids(letters.newest({ owner: 'me' }, 2, 1))).toBe('cb')
  const either = [{ owner: 'you' }, { owner: 'me', read: true }]
  expect([ids(letters.newest(either, 2, 1)), letters.count(either), letters.count(either, 2)]).toEqual([
    'b',
    2,
    2,
  ])
})

test('what an older phone leaves out stays as it is', () => {
  const given = { owner: 'you', read: undefined } as Partial<Letter>
  expect(letters.change('a', given)).toEqual({ id: 'a', owner: 'you', read: true })
  const kept = collection<Letter, { read: boolean }>('group', 'id', { read: false })
  kept.add({ id: 'g', ...given } as Letter)
  expect([letters.get('a'), letters.get('g')]).toEqual([
    { id: 'a', owner: 'you', read: true },
    { id: 'g', owner: 'you', read: false },
  ])
})

test('what fails changes nothing but what is to stay, and tells nobody', () => {
  const tell = vi.fn()
  const work = (fails: boolean) => () => {
    letters.change('a', { owner: 'nobody' })
    sql('INSERT INTO stamp VALUES (?, ?)', 'a', 80)
    evenIfRefused(() => letters.change('b', { owner: 'nobody' }))
    afterCommit(tell)
    expect(tell).not.toHaveBeenCalled()
    if (fails) throw new Error('refused')
  }
  expect(() => transaction(work(true))).toThrow('refused')
  expect(ids(letters.filter({ owner: 'nobody' }))).toBe('b')
  expect(sql('SELECT * FROM stamp')).toEqual([])
  transaction(work(false))
  expect(ids(letters.filter({ owner: 'nobody' }))).toBe('ab')
  expect(sql('SELECT worth FROM stamp')).toEqual([{ worth: 80 }])
  expect(tell).toHaveBeenCalledTimes(1)
})

test('one record that fails stops no other', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  eachAlone(letters.filter({ owner: 'me' }), ({ id }) => {
    letters.change(id, { owner: 'nobody' })
    if (id === 'b') throw new Error('refused')
  })
  expect([ids(letters.filter({ owner: 'nobody' })), error.mock.calls.length]).toEqual(['acde', 1])
  error.mockRestore()
})

test('records kept since before a field was added have it from then on', () => {
  // The newest may have it already.
  letters.add({ id: 'g', owner: 'you', read: true, marks: ['x'] } as Letter)
  closeDatabase()
  const marked = collection<Letter & { marks: string[] }>('group', 'id', { read: true, marks: [] })
  openDatabase(folder)
  expect([marked.count({ marks: [] }), marked.count({ marks: ['x'] })]).toEqual([6, 1])
  expect(marked.get('f')).toEqual({ id: 'f', owner: 'you', read: false, marks: [] })
})

test('what a call says several times is said once, and the newest last', () => {
  const said: number[] = []
  transaction(() => {
    for (const count of [3, 2, 3]) afterCommit(() => said.push(count), `${count} left`)
  })
  expect(said).toEqual([2, 3])
})
