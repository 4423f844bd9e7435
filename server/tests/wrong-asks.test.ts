import { readFileSync } from 'node:fs'
import { addressOf } from '@contract/calls'
import { afterAll, expect, test, vi } from 'vitest'
import { sql } from '../database'
import { samplePhones } from '../seed/phones'
import { startServer } from './testing'

interface Schema {
  type?: string
  const?: unknown
  anyOf?: Schema[]
  $ref?: string
  items?: Schema
  properties?: Record<string, Schema>
  definitions?: Record<string, Schema>
}

const server = await startServer()
afterAll(() => server.app.close())

const token = server.signIn(samplePhones.manager)
const { orgCode } = (await server.call('org/query/getUserOrg', {}, { token })).data[0]!

/** What fields of these names hold in the sample records, so that a call gets as far as it can. */
const samples = new Map<string, unknown>()
for (const { name } of sql<{ name: string }>("SELECT name FROM sqlite_schema WHERE sql LIKE '%seq INTEGER%'"))
  for (const { body } of sql<{ body: string }>(`SELECT body FROM "${name}" ORDER BY seq DESC`)) {
    const record: Record<string, unknown> = JSON.parse(body)
    if ((record.orgCode ?? orgCode) !== orgCode) continue
    for (const [field, value] of Object.entries(record)) samples.set(field, value)
  }
for (const name of ['orgCustomerId', 'orgServiceId']) samples.set(name, samples.get('serviceId'))

/** Something that the contract allows. */
function fitting(schema: Schema, all: Schema['definitions'], name = ''): unknown {
  if (schema.$ref) return fitting(all![schema.$ref.split('/').pop()!]!, all, name)
  if (schema.anyOf) return fitting(schema.anyOf[0]!, all, name)
  if ('const' in schema) return schema.const
  if (schema.type === 'array') return [fitting(schema.items!, all, name)]
  if (schema.type === 'object') {
    const fields = Object.entries(schema.properties!)
    return Object.fromEntries(fields.map(([field, type]) => [field, fitting(type, all, field)]))
  }
  const known = samples.get(name)
  if (schema.type === typeof known) return known
  return { string: '1', number: 1, boolean: true, null: null }[schema.type!]
}

const others = [null, 'text', [], [null], { length: 1e9 }, Array(5000).fill('1')]
const numbers = [0, 7, 1.5, -1, 1e300]
const texts = ['', 'null', '1', '[null]', '[[]]', '%', '9'.repeat(400), '['.repeat(1e5) + ']'.repeat(1e5)]
// Some texts are lists or records as JSON, of which the contract says nothing.
const names = [...samples.keys(), 'keywords', 'bizType', 'permissionId', 'expData', 'name', 'numbers']
for (const value of [undefined, null, -1, [], { toString: 1 }]) {
  const record = Object.fromEntries(names.map((name) => [name, value]))
  texts.push(JSON.stringify(record), JSON.stringify([{ ...record, type: 'add' }]))
}

test('no call fails because of what it is asked', async () => {
  for (const kind of ['warn', 'error'] as const) vi.spyOn(console, kind).mockReturnValue()
  const schemas: Record<string, Schema> = JSON.parse(readFileSync('dist/asks.json', 'utf8')).schemas
  const failed: string[] = []
  for (const [path, schema] of Object.entries(schemas)) {
    const ask = fitting(schema, schema.definitions) as object
    const wrong = Object.entries(ask).flatMap(([field, value]) =>
      [...(typeof value === 'string' ? texts : numbers), ...others].map((one) => ({ ...ask, [field]: one })),
    )
    for (const payload of [ask, {}, ...wrong])
      for (const orgcode of ['', orgCode]) {
        const headers = { authorization: `Bearer ${token}`, orgcode }
        // Nothing that they change stays for the next.
        sql('BEGIN')
        const reply = await server.app.inject({ method: 'POST', url: addressOf(path), payload, headers })
        sql('ROLLBACK')
        if (reply.statusCode >= 500) failed.push(`${path} ${JSON.stringify(payload).slice(0, 200)}`)
      }
  }
  expect(failed).toEqual([])
}, 120_000)
