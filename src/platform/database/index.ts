import { onWorkerLost, work } from './work'

export { databaseHeldElsewhere, holdDatabases } from './held'

export type Value = string | number | bigint | boolean | null | undefined | Uint8Array
/** Values for the places marked "?", in their order, or by the name of each place. */
export type Values = Value[] | Record<string, Value>

const open = new Set<string>()
onWorkerLost(() => open.clear())

async function openSqliteDb(name: string, path: string): Promise<boolean> {
  try {
    await work('open', name, path)
    open.add(name)
    return true
  } catch (error) {
    console.error('数据库打开失败', name, path, error)
    return false
  }
}

/** Answers at once. With `openIt` a closed database is opened, and later statements wait for that. */
function isOpenSqliteDb(name: string, path: string, openIt = false): boolean {
  if (open.has(name)) return true
  if (openIt) void openSqliteDb(name, path)
  return openIt
}

async function executeSql(name: string, statement: string, values?: Values): Promise<boolean> {
  try {
    await work('run', name, statement, plain(values))
    return true
  } catch (error) {
    console.error('执行sql错误', name, statement, error)
    return false
  }
}

async function executeSelectSql<Row = Record<string, any>>(
  name: string,
  query: string,
  values?: Values,
): Promise<Row[] | null> {
  try {
    return (await work('select', name, query, plain(values))) as Row[]
  } catch (error) {
    console.error('执行selectSql错误', name, query, error)
    return null
  }
}

/** Runs all statements or, when one fails, none. */
async function executeTransaction(name: string, steps: [string, Values?][]): Promise<boolean> {
  try {
    await work(
      'transaction',
      name,
      steps.map(([statement, values]) => [statement, plain(values)]),
    )
    return true
  } catch (error) {
    console.error('执行sql错误', name, steps.map(([statement]) => statement).join('; '), error)
    return false
  }
}

/**
 * Writes many rows at once, all or none; a row with the key of a stored one replaces it.
 * The fields of the first row name the columns; a record or list in a field is stored as JSON text.
 */
async function replaceRows(name: string, table: string, rows: Record<string, unknown>[]): Promise<boolean> {
  if (!rows[0]) return true
  const columns = Object.keys(rows[0])
  const names = columns.map((column) => `"${column}"`).join()
  const fields = columns.map((_, place) => `value ->> ${place}`).join()
  const lists = JSON.stringify(rows.map((row) => columns.map((column) => row[column])))
  return executeSql(name, `insert or replace into "${table}" (${names}) select ${fields} from json_each(?)`, [
    lists,
  ])
}

/** A reactive list or record cannot be handed to a worker, its copy can. */
const plain = (values?: Values) => (Array.isArray(values) ? [...values] : values && { ...values })

export const $sqliteDbUtil = {
  openSqliteDb,
  isOpenSqliteDb,
  executeSql,
  executeSelectSql,
  executeTransaction,
  replaceRows,
}
