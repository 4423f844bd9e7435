import type { Database, SAHPoolUtil, SqlValue, Sqlite3Static } from '@sqlite.org/sqlite-wasm'

/** The damaged file stands beside the new database under this name. */
const damaged = 'damaged'

/** Of so few rows in a row, none is looked for where neither the first nor the last can be read. */
const fewRows = 64

/** The highest number of a row in a damaged table, or of those that can be found from either end of it and of its key. */
function lastRow(whole: Database, table: string) {
  const keys = whole.selectValues('select name from pragma_table_info(?, ?) where pk', [table, damaged])
  let last = 0
  for (const order of ['rowid desc limit 1', 'rowid', `${keys}`, `${keys.join(' desc, ')} desc`])
    try {
      whole.exec({
        sql: `select rowid from ${damaged}.${table} order by ${order}`,
        rowMode: 'array',
        callback: ([row]) => void (last = Math.max(last, Number(row))),
      })
      return last
    } catch (error) {
      console.warn('a damaged table', table, order, error)
    }
  return last
}

/** Copies what can be read of a table: runs of rows at once, down to the damage. */
function save({ capi }: Sqlite3Static, whole: Database, table: string) {
  const columns = whole.selectValues('select name from pragma_table_info(?, ?)', [table, damaged])
  const names = ['rowid', ...columns.map((column) => `"${column}"`)].join()
  const between = `from ${damaged}.${table} where rowid between ? and ?`
  const copying = whole.prepare(`insert or ignore into main.${table} (${names}) select ${names} ${between}`)
  const [first, last] = ['', 'desc'].map((order) =>
    whole.prepare(`select rowid ${between} order by rowid ${order} limit 1`),
  )
  const works = (statement: typeof copying, from: number, to: number) => {
    // The library's own way fails once more with what has just failed.
    const { pointer } = statement.bind([from, to])
    const result = capi.sqlite3_step(pointer!)
    capi.sqlite3_reset(pointer!)
    return result === capi.SQLITE_DONE || result === capi.SQLITE_ROW
  }
  let lost = 0
  function copy(from: number, to: number) {
    if (from > to || works(copying, from, to)) return
    if (from === to || (to - from < fewRows && !works(first!, from, to) && !works(last!, from, to)))
      return void (lost += to - from + 1)
    const middle = Math.floor((from + to) / 2)
    copy(middle + 1, to)
    copy(from, middle)
  }
  copy(1, lastRow(whole, table))
  if (lost) console.warn('rows of a damaged table are lost', table, lost)
  for (const statement of [copying, first!, last!]) statement.finalize()
}

/** Attaches the damaged file, of which the tables can be read. */
function attach(whole: Database, file: string): SqlValue[] {
  // A file that is too short is read as far as it goes.
  whole.exec('pragma writable_schema = on')
  whole.exec(`attach 'file:${encodeURIComponent(file)}?vfs=opfs-sahpool' as ${damaged}`)
  return whole.selectValues(
    `select name from main.sqlite_schema join ${damaged}.sqlite_schema using (type, name) where type = 'table'`,
  )
}

function detach(whole: Database) {
  const isAttached = whole.selectValue('select 1 from pragma_database_list where name = ?', damaged)
  if (isAttached) whole.exec(`detach ${damaged}`)
}

/** Without its first page nothing tells where the tables are: they are where a new database has them. */
function renewFirstPage(pool: SAHPoolUtil, file: string, whole: Database) {
  const content = pool.exportFile(file)
  content.set(whole.selectValue('select data from sqlite_dbpage where pgno = 1') as Uint8Array)
  // The size that it tells is that of the new one.
  content[92]! ^= 1
  pool.importDb(file, content)
}

/**
 * Makes a damaged database whole: what can be read of it takes the place of the file, all at once. `prepare` makes the
 * tables, and `afterLoss` is what follows from a loss.
 */
export function mend(
  sqlite: Sqlite3Static,
  pool: SAHPoolUtil,
  file: string,
  prepare: (database: Database) => void,
  afterLoss: string,
) {
  const { capi } = sqlite
  const whole = new sqlite.oo1.DB(':memory:')
  let database: Database | undefined
  try {
    prepare(whole)
    let tables: SqlValue[]
    try {
      tables = attach(whole, file)
    } catch {
      detach(whole)
      renewFirstPage(pool, file, whole)
      tables = attach(whole, file)
    }
    // Not in one transaction: none goes on after an error in the damaged file.
    for (const table of tables) save(sqlite, whole, String(table))
    detach(whole)
    if (afterLoss) whole.exec(afterLoss)

    database = new pool.OpfsSAHPoolDb(file)
    capi.sqlite3_db_config(database.pointer!, capi.SQLITE_DBCONFIG_RESET_DATABASE, 1, 0)
    const copying = capi.sqlite3_backup_init(database.pointer!, 'main', whole.pointer!, 'main')
    capi.sqlite3_backup_step(copying, -1)
    database.checkRc(capi.sqlite3_backup_finish(copying))
  } finally {
    database?.close()
    whole.close()
  }
}
