import { mkdirSync, rmSync } from 'node:fs'
import path from 'node:path'
import sqlite from 'node-sqlite3-wasm'

/** The records of one kind. All are held in memory; what a call changed is written before it is answered. */
export interface Collection<Entry> {
  get(id: string): Readonly<Entry> | undefined
  /** In the order in which they were added. */
  all(): Readonly<Entry>[]
  find(test: (entry: Readonly<Entry>) => boolean): Readonly<Entry> | undefined
  filter(test: (entry: Readonly<Entry>) => boolean): Readonly<Entry>[]
  add(entry: Entry): Readonly<Entry>
  /** Replaces the given fields of a record that exists. */
  change(id: string, fields: Partial<Entry>): Readonly<Entry>
  remove(id: string): void
}

interface Table {
  entries: Map<string, object>
  changed: Set<string>
}

const tables = new Map<string, Table>()
let database: sqlite.Database | undefined

/** `key` names the field that tells one record from another. */
export function collection<Entry extends object>(name: string, key: keyof Entry & string): Collection<Entry> {
  const entries = new Map<string, Entry>()
  const changed = new Set<string>()
  tables.set(name, { entries, changed })
  const all = () => [...entries.values()]
  const put = (entry: Entry) => {
    const id = String(entry[key])
    entries.set(id, entry)
    changed.add(id)
    return entry
  }
  return {
    get: (id) => entries.get(id),
    all,
    find: (test) => all().find(test),
    filter: (test) => all().filter(test),
    add: put,
    change(id, fields) {
      const entry = entries.get(id)
      if (!entry) throw new Error(`No such record in ${name}`)
      return put({ ...entry, ...fields })
    },
    remove(id) {
      if (entries.delete(id)) changed.add(id)
    },
  }
}

/** Opens the database in `folder`; without one the records live in memory only. */
export function openDatabase(folder?: string) {
  closeDatabase()
  const file = folder ? path.join(folder, 'vemo.db') : ':memory:'
  if (folder) {
    mkdirSync(folder, { recursive: true })
    // A server that was killed leaves its lock behind.
    rmSync(`${file}.lock`, { recursive: true, force: true })
  }
  database = new sqlite.Database(file)
  database.exec(`PRAGMA locking_mode = exclusive; PRAGMA journal_mode = truncate; PRAGMA synchronous = normal;
    CREATE TABLE IF NOT EXISTS records (kind TEXT, id TEXT, body TEXT, PRIMARY KEY (kind, id))`)
  reload()
}

export function closeDatabase() {
  database?.close()
  database = undefined
}

/** Writes all changes since the last time, together or not at all. */
export function commit() {
  const changes = [...tables].flatMap(([kind, { entries, changed }]) =>
    [...changed].map((id) => ({ kind, id, entry: entries.get(id) })),
  )
  if (!database || !changes.length) return
  database.exec('BEGIN')
  try {
    for (const { kind, id, entry } of changes)
      if (entry)
        database.run('INSERT INTO records VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET body = excluded.body', [
          kind,
          id,
          JSON.stringify(entry),
        ])
      else database.run('DELETE FROM records WHERE kind = ? AND id = ?', [kind, id])
    database.exec('COMMIT')
  } catch (error) {
    database.exec('ROLLBACK')
    throw error
  }
  for (const { changed } of tables.values()) changed.clear()
}

/** Forgets what was changed since the last `commit`. */
export function reload() {
  for (const { entries, changed } of tables.values()) {
    entries.clear()
    changed.clear()
  }
  for (const { kind, id, body } of database?.all('SELECT kind, id, body FROM records ORDER BY rowid') ?? [])
    tables.get(String(kind))?.entries.set(String(id), JSON.parse(String(body)))
}

/** Removes every record. */
export function clearRecords() {
  for (const { entries, changed } of tables.values()) {
    for (const id of entries.keys()) changed.add(id)
    entries.clear()
  }
}
