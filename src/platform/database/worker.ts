// Runs every database of the app, one piece of work after the other, in the order in which they came.
import sqlite3InitModule, {
  type BindingSpec,
  type Database,
  type Sqlite3Static,
} from '@sqlite.org/sqlite-wasm'
import { readRows } from './read-rows'
import { wait } from '../wait'

type Step = [statement: string, values?: BindingSpec]
type Opener = (file: string) => Promise<Database>

const databases = new Map<string, Database>()
let sqlite: Sqlite3Static
let opener: Promise<Opener> | undefined

const poolOptions = {
  directory: 'databases',
  initialCapacity: 8,
  forceReinitIfPreviouslyFailed: true,
  // Otherwise a start that fails, as one too early after a reload does, tries to delete all files.
  preserveOnInitFailure: true,
}

/** A window that has just closed lets go of its files a moment later. */
async function patiently<Result>(attempt: () => Promise<Result>, tries = 30): Promise<Result> {
  try {
    return await attempt()
  } catch (error) {
    if (!tries || (error as Error).name !== 'NoModificationAllowedError') throw error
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
  sqlite = await sqlite3InitModule()
  if (!(await hasFiles())) {
    lasting = false
    return async () => new sqlite.oo1.DB(':memory:')
  }
  const pool = await patiently(() => sqlite.installOpfsSAHPoolVfs(poolOptions))
  return async (file) => {
    // A database takes two places: its own file and its journal.
    if (pool.getCapacity() < pool.getFileCount() + 2) await pool.addCapacity(8)
    return new pool.OpfsSAHPoolDb(`/${encodeURIComponent(file)}`)
  }
}

function opened(name: string) {
  const database = databases.get(name)
  if (!database) throw new Error(`database ${name} is not open`)
  return database
}

function transaction(name: string, steps: Step[]) {
  const database = opened(name)
  database.transaction(() => steps.forEach(([sql, bind]) => database.exec({ sql, bind })))
}

const operations = {
  /** Opens a database and prepares it by these steps. Tells whether what is written will last. */
  async open(name: string, path: string, steps: Step[]) {
    if (databases.has(name)) return lasting
    opener ??= start()
    opener.catch(() => (opener = undefined))
    const database = await (await opener)(path)
    database.exec('pragma locking_mode=exclusive; pragma journal_mode=truncate; pragma cache_size=-65536')
    databases.set(name, database)
    transaction(name, steps)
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
  transaction,
}
export type Operations = typeof operations

type Operation = (...args: unknown[]) => unknown

let work: Promise<unknown> = Promise.resolve()
onmessage = ({ data: { id, operation, args } }) => {
  work = work.then(async () => {
    try {
      postMessage({ id, result: await (operations[operation as keyof Operations] as Operation)(...args) })
    } catch (error) {
      postMessage({ id, error: String(error) })
    }
  })
}
