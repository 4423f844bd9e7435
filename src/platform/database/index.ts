import { replacing } from './replacing'
import { onWorkerLost, work } from './work'
import type { Operations } from './worker'

export { databaseHeldElsewhere, holdDatabases } from './held'
export { onDamaged } from './work'

export type Value = string | number | bigint | boolean | null | undefined | Uint8Array
/** Values for the places marked "?", in their order, or by the name of each place. */
export type Values = Value[] | Record<string, Value>

type Found = ReturnType<Operations['select']>

const open = new Set<string>()
let lasting = true
onWorkerLost(() => open.clear())

/**
 * Opens a database, which `statements` prepare. What is asked of it meanwhile waits. A damaged one is mended; where that
 * loses something, the statement `afterLoss` follows.
 */
async function openSqliteDb(
  name: string,
  path: string,
  statements: string[] = [],
  afterLoss = '',
): Promise<boolean> {
  try {
    lasting = (await work('open', name, path, statements, afterLoss)) as boolean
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

async function executeSelectSql<Row = Record<string, Value>>(
  name: string,
  query: string,
  values?: Values,
): Promise<Row[] | null> {
  try {
    const { columns, rows } = (await work('select', name, query, plain(values))) as Found
    return rows.map((row) => Object.fromEntries(columns.map((column, place) => [column, row[place]])) as Row)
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
const replaceRows = async (name: string, table: string, rows: Record<string, unknown>[]): Promise<boolean> =>
  !rows.length || executeSql(name, ...replacing(table, rows))

/** A reactive list or record cannot be handed to a worker, its copy can. */
const plain = (values?: Values) => (Array.isArray(values) ? [...values] : values && { ...values })

export const $sqliteDbUtil = {
  /** Whether what is written outlives the page; known once a database is open. */
  isLasting: () => lasting,
  openSqliteDb,
  isOpenSqliteDb,
  executeSql,
  executeSelectSql,
  executeTransaction,
  replaceRows,
}
