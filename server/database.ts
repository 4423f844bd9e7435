import { fork, type ChildProcess } from 'node:child_process'
import { existsSync, mkdirSync, statSync } from 'node:fs'
import { constants, setPriority } from 'node:os'
import path from 'node:path'
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite'

/** The records of one kind. `find`, `filter`, `newest` and `count` make the index that they need when first asked. */
export interface Collection<Entry, Blank = unknown> {
  get(id: string): Readonly<Entry> | undefined
  /** Has the indexes for these sets of fields made at the start: where records are many, a call would hold up all others. */
  listedBy(...sets: (keyof Entry & string)[][]): void
  /** In the order in which they were added; only for kinds that stay small. */
  all(): Readonly<Entry>[]
  /** The first record with these fields. */
  find(fields: Partial<Entry>): Readonly<Entry> | undefined
  /** All records with these fields, in the order in which they were added. */
  filter(fields: Partial<Entry>): Readonly<Entry>[]
  /** Those added last, the newest first, without the first `skip`. */
  newest(fields: Fields<Entry>, limit: number, skip?: number): Readonly<Entry>[]
  /** How many there are with these fields; stops at `most`. */
  count(fields?: Fields<Entry>, most?: number): number
  /** For any other question: the SQL that follows the name of the table. */
  select(rest: string, ...values: Value[]): Readonly<Entry>[]
  /** Takes the place of a record with the same id. What is left out is as in `blank`. */
  add(entry: Omit<Entry, keyof Blank> & Partial<Entry>): Readonly<Entry>
  /** Replaces the given fields of a record that exists. */
  change(id: string, fields: Partial<Entry>): Readonly<Entry>
  remove(id: string): void
}

/** What records have; in a list, one of several sets of fields. No record may fit two of them: it would count twice. */
export type Fields<Entry> = Partial<Entry> | Partial<Entry>[]
type Value = string | number | null
type Action = () => unknown

let database: DatabaseSyncInstance
const schemas: Action[] = []
const statements = new Map<string, StatementSyncInstance>()
const indexes = new Set<string>()
/** By what tells them apart. */
let onCommit = new Map<unknown, Action>()
let onRollback: Action[] = []

/** Runs one statement of plain SQL, as part of the current transaction. */
export function sql<Row>(text: string, ...values: Value[]) {
  // SQLite looks at a bare limit while it plans, and plans anew for each one: that takes longer than to read a page.
  const statement = statements.get(text) ?? database.prepare(text.replaceAll('LIMIT ?', 'LIMIT +?'))
  statements.set(text, statement)
  return statement.all(...values) as Row[]
}

/** Makes the tables and indexes that an area needs besides its collections. */
export const schema = (text: string) => void schemas.push(() => database.exec(text))

schema('CREATE TABLE IF NOT EXISTS completed (kind TEXT PRIMARY KEY, blank TEXT)')

/** Does something to the records that older versions have kept, unless it was done at an earlier start. */
function upgrade(name: string, to: string, work: Action) {
  if (sql('SELECT 1 FROM completed WHERE kind = ? AND blank = ?', name, to).length) return
  work()
  sql('REPLACE INTO completed VALUES (?, ?)', name, to)
}

/** Brings what older versions have kept up to date, once: at the first start with this line. No other may have the `name`. */
export const atFirstStart = (name: string, work: Action) => void schemas.push(() => upgrade(name, '', work))

/** Gives older records the fields that `blank` has gained since the last start. */
function complete(kind: string, blank: object) {
  upgrade(kind, JSON.stringify(blank), () => {
    const fields = Object.entries(blank).flatMap(([name, value]) => [`$.${name}`, JSON.stringify(value)])
    sql(`UPDATE "${kind}" SET body = json_insert(body${', ?, json(?)'.repeat(fields.length / 2)})`, ...fields)
  })
}

/** What is given for a record: `undefined`, as for what an older phone leaves out, says nothing of a field. */
const told = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields

/**
 * `key` names the field that tells one record from another. A field that is added to a kind gets a line in `blank`: what
 * it holds in the records that are there already, and in new ones that say nothing of it. Without that line the types
 * ask for the field wherever a record is added.
 */
export function collection<Entry extends object, Blank extends Partial<Entry> = Record<never, never>>(
  kind: string,
  key: keyof Entry & string,
  blank = {} as Blank,
): Collection<Entry, Blank> {
  const table = `"${kind}"`
  schema(`CREATE TABLE IF NOT EXISTS ${table} (seq INTEGER PRIMARY KEY, id TEXT UNIQUE, body TEXT)`)
  schemas.push(() => complete(kind, blank))

  const select = (rest: string, ...values: Value[]): Entry[] =>
    sql<{ body: string }>(`SELECT body FROM ${table} ${rest}`, ...values).map(({ body }) => JSON.parse(body))
  const get = (id: string) => select('WHERE id = ?', String(id))[0]

  /** SQL for some fields of a record, for which there is an index afterwards. */
  function columnsOf(names: string[]) {
    const columns = names.map((name) => `body -> '${name}'`)
    const index = `"${kind} ${names}"`
    if (names.length && !indexes.has(index)) {
      // They become part of the SQL, and may be what a phone sent.
      if (!names.every((name) => /^\w+$/.test(name))) throw new Error(`Not the fields of a record: ${names}`)
      database.exec(`CREATE INDEX IF NOT EXISTS ${index} ON ${table} (${columns})`)
      indexes.add(index)
    }
    return columns
  }
  /** The condition that a record has these fields, with the values for it. */
  function having(fields: Partial<Entry>): [string, ...Value[]] {
    const names = Object.keys(fields).sort()
    const columns = columnsOf(names)
    const values = names.map((name) => JSON.stringify(fields[name as keyof Entry]) ?? null)
    return [['WHERE true', ...columns.map((column) => `${column} = ?`)].join(' AND '), ...values]
  }
  function list(fields: Partial<Entry>, rest: string, ...more: Value[]) {
    const [where, ...values] = having(fields)
    return select(`${where} ${rest}`, ...values, ...more)
  }
  /** SQL for the `seq` of all records that have one of these sets of fields, with the values for it. */
  function seqs(fields: Fields<Entry>): [string, ...Value[]] {
    const conditions = (Array.isArray(fields) ? fields : [fields]).map(having)
    const found = conditions.map(([where]) => `SELECT seq FROM ${table} ${where}`)
    return [found.join(' UNION ALL '), ...conditions.flatMap(([, ...values]) => values)]
  }

  return {
    get,
    listedBy: (...sets) => void schemas.push(() => sets.forEach((names) => columnsOf([...names].sort()))),
    all: () => select('ORDER BY seq'),
    find: (fields) => list(fields, 'ORDER BY seq LIMIT 1')[0],
    filter: (fields) => list(fields, 'ORDER BY seq'),
    newest(fields, limit, skip = 0) {
      const [found, ...values] = seqs(fields)
      const page = `${found} ORDER BY seq DESC LIMIT ? OFFSET ?`
      return select(`WHERE seq IN (${page}) ORDER BY seq DESC`, ...values, limit, skip)
    },
    count(fields = {}, most = -1) {
      const [all, ...values] = seqs(fields)
      const found = `${all} LIMIT ?`
      return sql<{ count: number }>(`SELECT count(*) AS count FROM (${found})`, ...values, most)[0]!.count
    },
    select,
    add(given) {
      const entry = { ...blank, ...told(given) } as unknown as Entry
      sql(`REPLACE INTO ${table} (id, body) VALUES (?, ?)`, String(entry[key]), JSON.stringify(entry))
      return entry
    },
    change(id, fields) {
      const entry = get(id)
      if (!entry) throw new Error(`No such record in ${kind}`)
      const changed = { ...entry, ...told(fields) }
      sql(`UPDATE ${table} SET body = ? WHERE id = ?`, JSON.stringify(changed), id)
      return changed
    },
    remove: (id) => void sql(`DELETE FROM ${table} WHERE id = ?`, id),
  }
}

function runAll(actions: Iterable<Action>) {
  for (const action of actions)
    try {
      action()
    } catch (error) {
      console.error(error)
    }
}

/** Keeps all that `work` changes, or nothing of it when it fails. One inside another is a part of it. */
export function transaction<Result>(work: () => Result): Result {
  if (database.isTransaction) return work()
  onCommit = new Map()
  onRollback = []
  database.exec('BEGIN')
  let result: Result
  try {
    result = work()
    database.exec('COMMIT')
  } catch (error) {
    // On a full disk it has rolled back by itself.
    if (database.isTransaction) database.exec('ROLLBACK')
    indexes.clear()
    runAll(onRollback)
    throw error
  }
  runAll(onCommit.values())
  return result
}

/** Does the same for each of some records, in a transaction of its own: one that fails stops no other. */
export const eachAlone = <One>(records: readonly One[], work: (one: One) => unknown) =>
  runAll(records.map((one) => () => transaction(() => work(one))))

/**
 * For what cannot be taken back: waits until the changes of the call are kept, and is forgotten with them. Of those with the
 * same `name` only the last is done.
 */
export function afterCommit(action: Action, name: unknown = action) {
  if (!database.isTransaction) return action()
  onCommit.delete(name)
  onCommit.set(name, action)
}

/** For what a refused call leaves behind outside the database. */
export function afterRollback(action: Action) {
  if (database.isTransaction) onRollback.push(action)
}

/** Makes a change that stays also when the call is refused: it is then made once more. */
export function evenIfRefused(change: Action) {
  change()
  afterRollback(() => transaction(change))
}

/** Says why a server must not start with the records that it finds. */
export class UnusableRecords extends Error {}

/** SQLite's signs of a file with faults, and of one that is no database. */
export const damaged = [11, 26]

const unusable = (file: string, fault: string) =>
  new UnusableRecords(`${file} is damaged: ${fault}. Put a backup in its place`)

/** The first fault in the records; empty when there is none. */
export function faultIn(records: DatabaseSyncInstance) {
  const { quick_check: found } = records.prepare('PRAGMA quick_check(1)').get() as { quick_check: string }
  return found === 'ok' ? '' : found
}

/** So much is looked through in a moment. Nobody waits for more: a process of its own does that beside the work. */
const checkedAtOnce = 100 * 1024 ** 2
let check: ChildProcess | undefined

function checkBeside(file: string) {
  // Until it is through, all changes stay in the file beside this one.
  database.exec('PRAGMA wal_checkpoint(truncate); PRAGMA wal_autocheckpoint = 0')
  check = fork(new URL('check-records.ts', import.meta.url), [file])
  setPriority(check.pid!, constants.priority.PRIORITY_BELOW_NORMAL)
  check.once('exit', (code) => {
    check = undefined
    if (damaged.includes(code!)) throw unusable(file, 'seen after the start')
    database.exec('PRAGMA wal_autocheckpoint = 1000')
  })
}

/** Opens the database in `folder`, for this process alone; without a folder it lives in memory. */
export function openDatabase(folder?: string) {
  if (folder) mkdirSync(folder, { recursive: true })
  const file = folder ? path.join(folder, 'vemo.db') : ':memory:'
  database = new DatabaseSync(file)
  statements.clear()
  indexes.clear()
  try {
    database.exec(`PRAGMA locking_mode = exclusive; PRAGMA journal_mode = wal; PRAGMA synchronous = full;
      PRAGMA cache_size = -65536`)
    const isLarge = folder && statSync(file).size > checkedAtOnce
    const fault = isLarge ? checkBeside(file) : faultIn(database)
    if (fault) throw Object.assign(new Error(fault), { errcode: damaged[0] })
  } catch (error) {
    if (!damaged.includes((error as { errcode: number }).errcode)) throw error
    throw unusable(file, (error as Error).message)
  }
  // The uploads get their folder after the first records.
  if (folder && !sql('SELECT 1 FROM sqlite_schema LIMIT 1').length && existsSync(path.join(folder, 'files')))
    throw new UnusableRecords(`${file} is empty, though there were records. Put a backup in its place`)
  transaction(() => schemas.forEach((make) => make()))
}

export function closeDatabase() {
  check?.removeAllListeners('exit').kill()
  // Closing alone leaves the file locked, and unfinished, until the last statement is collected as garbage.
  database.exec('PRAGMA journal_mode = delete; PRAGMA locking_mode = normal; SELECT 1 FROM sqlite_schema')
  database.close()
}

/** Removes every record. */
export function clearRecords() {
  for (const { name, type } of sql<{ name: string; type: string }>('PRAGMA main.table_list'))
    if (type === 'virtual') sql(`INSERT INTO "${name}" ("${name}") VALUES ('delete-all')`)
    else if (type === 'table' && !name.startsWith('sqlite_')) sql(`DELETE FROM "${name}"`)
}
