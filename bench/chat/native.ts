import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from '@photostructure/sqlite'
import { replacing } from '../../src/platform/database/replacing'
import { chatWorkload } from './workload'

/** The chat workload on SQLite as this machine runs it, with a file and settings like those of the app. */
export async function nativeWorkload() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const database = new DatabaseSync(join(folder, 'chat.db'))
  database.exec('pragma locking_mode=exclusive; pragma journal_mode=truncate; pragma cache_size=-65536')
  const run = async (statement: string, values: string[] = []) => database.prepare(statement).run(...values)
  try {
    return await chatWorkload({
      run,
      select: async (query, values) => database.prepare(query).all(...values),
      replaceRows: (table, rows) => run(...replacing(table, rows)),
    })
  } finally {
    database.close()
    rmSync(folder, { recursive: true })
  }
}
