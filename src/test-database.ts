import { DatabaseSync } from '@photostructure/sqlite'
import { vi } from 'vitest'
import type { Operations } from '@/platform/database/worker'

/** The phone's databases without a browser, for unit tests: in memory, and closed with the app. */
export const databases = new Map<string, InstanceType<typeof DatabaseSync>>()
/** Statements that fail from now on, by a part of their text. */
export const failing = new Set<string>()

type Values = Parameters<Operations['run']>[2]

function run(name: string, statement: string, values?: Values) {
  if ([...failing].some((part) => statement.includes(part))) throw new Error('the disk is full')
  const prepared = databases.get(name)!.prepare(statement)
  return prepared.all(...((values ?? []) as string[])) as Record<string, string>[]
}

const operations = {
  async open(name: string, _path, statements) {
    if (!databases.has(name)) databases.set(name, new DatabaseSync(':memory:'))
    for (const statement of statements)
      try {
        run(name, statement)
      } catch (error) {
        if (!String(error).includes('duplicate column name')) throw error
      }
    return true
  },
  run: (name, statement, values) => void run(name, statement, values),
  select(name, query, values) {
    const rows = run(name, query, values)
    return { columns: Object.keys(rows[0] ?? {}), rows: rows.map((row) => Object.values(row)) }
  },
  transaction(name, steps) {
    run(name, 'begin')
    for (const [statement, values] of steps) run(name, statement, values)
    run(name, 'commit')
  },
} satisfies Operations

class DatabaseWorker {
  onmessage?: (event: object) => void
  postMessage({ id, operation, args }: { id: number; operation: keyof Operations; args: never[] }) {
    setImmediate(async () => {
      try {
        const result = await (operations[operation] as (...args: never[]) => unknown)(...args)
        this.onmessage?.({ data: { id, result } })
      } catch (error) {
        this.onmessage?.({ data: { id, error: String(error) } })
      }
    })
  }
}
vi.stubGlobal('Worker', DatabaseWorker)
vi.stubGlobal('navigator', {})
