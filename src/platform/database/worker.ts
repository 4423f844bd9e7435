// Runs every database of the app, one piece of work after the other, in the order in which they came.
import sqlite3InitModule, {
  type BindingSpec,
  type Database,
  type SAHPoolUtil,
  type Sqlite3Static,
} from '@sqlite.org/sqlite-wasm'
import { mend } from './mend'
import { readRows } from './read-rows'
import { wait } from '../wait'

type Step = [statement: string, values?: BindingSpec]
type Opener = (file: string) => Promise<Database>

const databases = new Map<string, Database>()
let sqlite: Sqlite3Static
/** Begins with the worker; the files wait until this window holds them. */
let loading = sqlite3InitModule()
loading.catch(() => {})
/** The files of the app, if it has any. */
let pool: SAHPoolUtil | undefined
let opener: Promise<Opener> | undefined

const poolOptions = {
  directory: 'databases',
  initialCapacity: 8,
  forceReinitIfPreviouslyFailed: true,
  // Otherwise a start that fails, as one too early after a reload does, tries to delete all files.
  preserveOnInitFailure: true,
}

/**
 * Chromium deletes the files of a private window once none was looked up for ten minutes. Nothing tells whether this window is
 * a private one.
 */
setInterval(() => {
  void navigator.storage
    ?.getDirectory?.()
    .then((root) => root.getDirectoryHandle(poolOptions.directory))
    .catch(() => {})
}, 4 * 60_000)

/** What browsers say of a file that another window has open: WebKit the second. */
const heldErrors = ['NoModificationAllowedError', 'InvalidStateError']

/** A window that has just closed lets go of its files a moment later. */
async function patiently<Result>(attempt: () => Promise<Result>, tries = 30): Promise<Result> {
  try {
    return await attempt()
  } catch (error) {
    if (!tries || !heldErrors.includes((error as Error).name)) throw error
    await wait(100)
    return patiently(attempt, tries - 1)
  }
}

/** Over plain http, and in the private windows of some browsers, a page has no files of its own. */
const hasFiles = async () =>
  !!navigator.storage?.getDirectory &&
  navigator.storage.getDirectory().then(
    () => true,
    () => false,
  )

/** Whether the databases outlive the page. */
let lasting = true

async function start(): Promise<Opener> {
  sqlite = await loading.catch(() => sqlite3InitModule())
  if (!(await hasFiles())) {
    lasting = false
    return async () => new sqlite.oo1.DB(':memory:')
  }
  const files = await patiently(() => sqlite.installOpfsSAHPoolVfs(poolOptions))
  pool = files
  return async (path) => {
    // A database takes two places: its own file and its journal.
    if (files.getCapacity() < files.getFileCount() + 2) await files.addCapacity(8)
    return new files.OpfsSAHPoolDb(fileOf(path))
  }
}

const fileOf = (path: string) => `/${encodeURIComponent(path)}`

function opened(name: string) {
  const database = databases.get(name)
  if (!database) throw new Error(`database ${name} is not open`)
  return database
}

const runAll = (database: Database, steps: Step[]) =>
  database.transaction(() => steps.forEach(([sql, bind]) => database.exec({ sql, bind })))

/** Prepares a database. A column that is there already is not added again. */
const prepare = (database: Database, statements: string[]) =>
  database.transaction(() => {
    for (const statement of statements)
      try {
        database.exec(statement)
      } catch (error) {
        if (!String(error).includes('duplicate column name')) throw error
      }
  })

/** How each database was opened. */
const known = new Map<string, Parameters<typeof operations.open>>()
/** Mended since the start: one that is damaged again at once is left alone. */
const mended = new Set<string>()

/** When the files were last opened anew. */
let regained = -Infinity
/** So often, in milliseconds: where the phone is full, that does not help. */
const regainEvery = 60_000

/** Opens all files anew: a browser may cut off those that are open, and from then on nothing is read or written. */
async function regain(files: SAHPoolUtil) {
  regained = performance.now()
  try {
    for (const database of databases.values()) database.close()
    files.pauseVfs()
    await patiently(() => files.unpauseVfs())
  } catch (error) {
    console.warn('the browser has deleted the databases', error)
    // What has them open can't let go of them: another one makes new files.
    loading = sqlite3InitModule()
    opener = undefined
    for (const name of known.keys()) postMessage({ damaged: name })
  }
  databases.clear()
  // One that fails still says so when it is asked for something.
  for (const how of known.values()) await operations.open(...how).catch(() => {})
}

/** Makes good what an error tells of: files that are cut off, or a damaged database. Fails with any other error. */
async function mendAfter(error: unknown, name: string) {
  const { resultCode = 0 } = error as { resultCode?: number }
  const fault = String(sqlite?.capi.sqlite3_js_rc_str(resultCode & 0xff))
  // Not all that a file refuses comes as an error of SQLite.
  const isCutOff = error instanceof DOMException || ['SQLITE_IOERR', 'SQLITE_CANTOPEN'].includes(fault)
  if (pool && isCutOff && performance.now() > regained + regainEvery) return regain(pool)
  const isDamaged = ['SQLITE_CORRUPT', 'SQLITE_NOTADB'].includes(fault)
  if (!pool || !isDamaged || mended.has(name)) throw error
  mended.add(name)
  postMessage({ damaged: name })
  databases.get(name)?.close()
  databases.delete(name)
  const [, path, statements, afterLoss] = known.get(name)!
  try {
    mend(sqlite, pool, fileOf(path), (database) => prepare(database, statements), afterLoss)
  } finally {
    // Where there is no room to mend it, the rest can still be read.
    await operations.open(name, path, statements, afterLoss)
  }
}

const operations = {
  /**
   * Opens a database and prepares it by these statements; those `afterLoss` follow where a part of it was lost. Tells
   * whether what is written will last.
   */
  async open(name: string, path: string, statements: string[], afterLoss: string) {
    if (databases.has(name)) return lasting
    known.set(name, [name, path, statements, afterLoss])
    opener ??= start()
    opener.catch(() => (opener = undefined))
    const database = await (await opener)(path)
    try {
      database.exec('pragma locking_mode=exclusive; pragma journal_mode=truncate; pragma cache_size=-65536')
    } catch (error) {
      database.close()
      throw error
    }
    databases.set(name, database)
    prepare(database, statements)
    return lasting
  },
  run(name: string, statement: string, values?: BindingSpec) {
    opened(name).exec({ sql: statement, bind: values })
  },
  select(name: string, query: string, values?: BindingSpec) {
    const statement = opened(name).prepare(query)
    try {
      if (values && statement.parameterCount) statement.bind(values)
      return { columns: statement.getColumnNames(), rows: readRows(sqlite, statement) }
    } finally {
      statement.finalize()
    }
  },
  /** All steps or none. */
  transaction: (name: string, steps: Step[]) => runAll(opened(name), steps),
}
export type Operations = typeof operations

type Operation = (...args: unknown[]) => unknown

let work: Promise<unknown> = Promise.resolve()
onmessage = ({ data: { id, operation, args } }) => {
  const run = async () => (operations[operation as keyof Operations] as Operation)(...args)
  work = work.then(async () => {
    try {
      postMessage({ id, result: await run().catch((error) => mendAfter(error, args[0]).then(run)) })
    } catch (error) {
      postMessage({ id, error: String(error) })
    }
  })
}
