import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import Fastify from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { validation } from '../server/ask'
import { askSchemas } from './asks'

const folder = mkdtempSync(path.join(tmpdir(), 'contract-'))
const contract = path.join(folder, 'index.ts')
// The compiler takes seconds to load on a busy machine.
beforeAll(() => import('typescript'), 60_000)
afterAll(() => rmSync(folder, { recursive: true }))

test('checks every kind of field as its type reads', async () => {
  writeFileSync(
    contract,
    `interface Folder { name: string; folders?: Folder[] }
    interface Goods { kind: 'goods'; item: { skuId: string } }
    interface Shop { kind: 'shop'; item: { shopCode: string } }
    export interface Calls {
      plain: { ask: { id: string | number; on?: boolean; flag: 0 | 1; note: string | null; tags: readonly string[] } }
      nested: { ask: { root: Folder } & Partial<{ of: Shop | null }> }
      either: { ask: Goods | Shop }
      open: { ask: { counts: Record<string, number>; anything?: unknown } }
    }`,
  )
  const schemas = await askSchemas(contract)
  const app = Fastify({ ajv: { customOptions: validation } })
  app.post<{ Params: { call: string } }>('/:call', (request) => {
    const fits = request.validateInput(request.body, schemas[request.params.call]!)
    return { left: fits ? request.body : 'refused' }
  })
  const sent = async (call: string, payload: object) =>
    (await app.inject({ method: 'POST', url: `/${call}`, payload })).json().left

  const plain = { id: '7', flag: 1, note: null, tags: ['a'] }
  const fitting: [string, object][] = [
    ['plain', plain],
    ['plain', { ...plain, id: 7, on: false, tags: [] }],
    ['nested', { root: { name: 'a', folders: [{ name: 'b', folders: [] }] }, of: null }],
    ['either', { kind: 'shop', item: { shopCode: 's' } }],
    ['open', { counts: { a: 1 }, anything: [{ b: 'c' }] }],
  ]
  for (const [call, ask] of fitting) expect(await sent(call, ask)).toEqual(ask)
  const wrong: [string, object][] = [
    ['plain', { ...plain, on: null }],
    ['plain', { ...plain, on: 'true' }],
    ['plain', { ...plain, flag: 2 }],
    ['plain', { ...plain, tags: 'a' }],
    ['plain', { ...plain, tags: [1] }],
    ['nested', { root: { name: 'a', folders: [{}] } }],
    ['either', { kind: 'goods', item: { shopCode: 's' } }],
    ['open', { counts: { a: '1' } }],
  ]
  for (const [call, ask] of wrong) expect(await sent(call, ask), JSON.stringify(ask)).toBe('refused')
  expect(await sent('nested', { root: { name: 'a', owner: 'b' }, more: 1 })).toEqual({ root: { name: 'a' } })
})

test('a type that JSON cannot hold stops the build', async () => {
  writeFileSync(contract, 'export interface Calls { call: { ask: { done: () => void } } }')
  await expect(askSchemas(contract)).rejects.toThrow('() => void')
})
