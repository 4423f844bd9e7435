import type { Database, SAHPoolUtil, SqlValue, Sqlite3Static } from '@sqlite.org/sqlite-wasm'

/** The rows of a damaged table, as its own pages and those of its key name them, from either end to the damage. */
function rowsOf(damaged: Database, table: string, keys: SqlValue[]) {
  const rows = new Set<SqlValue>()
  for (const order of ['rowid', 'rowid desc', `${keys}`, `${keys.join(' desc, ')} desc`])
    try {
      damaged.exec({
        sql: `select rowid from ${table} order by ${order}`,
        rowMode: 'array',
        callback: ([row]) => void rows.add(row!),
      })
    } catch (error) {
      console.warn('a damaged table', table, order, error)
    }
  return rows
}

/** Copies what can be read of a table. */
function save({ capi }: Sqlite3Static, damaged: Database, whole: Database, table: string) {
  const columns = damaged.selectValues('select name from pragma_table_info(?)', table)
  const keys = damaged.selectValues('select name from pragma_table_info(?) where pk', table)
  const reading = damaged.prepare(`select rowid, * from ${table} where rowid = ?`)
  const writing = whole.prepare(
    `insert or ignore into ${table} (rowid, ${columns.map((column) => `"${column}"`)})
      values (?${',?'.repeat(columns.length)})`,
  )
  let lost = 0
  for (const row of rowsOf(damaged, table, keys))
    try {
      if (reading.bind(row).step()) writing.bind(reading.get([])).stepReset()
    } catch {
      lost++
    } finally {
      // The library's own way fails once more with what has just failed.
      capi.sqlite3_reset(reading.pointer!)
    }
  if (lost) console.warn('rows of a damaged table are lost', table, lost)
  reading.finalize()
  writing.finalize()
}

/** The tables of a damaged database. */
function tablesOf(damaged: Database) {
  // A file that is too short is read as far as it goes.
  damaged.exec('pragma writable_schema = on; begin')
  return damaged.selectValues(`select name from sqlite_schema where type = 'table'`) as string[]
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
  let database = new pool.OpfsSAHPoolDb(file)
  const openAgain = () => {
    database.close()
    database = new pool.OpfsSAHPoolDb(file)
  }
  try {
    prepare(whole)
    let tables: string[]
    try {
      tables = tablesOf(database)
    } catch {
      database.close()
      renewFirstPage(pool, file, whole)
      openAgain()
      tables = tablesOf(database)
    }
    whole.transaction(() => tables.forEach((table) => save(sqlite, database, whole, table)))
    if (afterLoss) whole.exec(afterLoss)

    openAgain()
    capi.sqlite3_db_config(database.pointer!, capi.SQLITE_DBCONFIG_RESET_DATABASE, 1, 0)
    const copying = capi.sqlite3_backup_init(database.pointer!, 'main', whole.pointer!, 'main')
    capi.sqlite3_backup_step(copying, -1)
    database.checkRc(capi.sqlite3_backup_finish(copying))
  } finally {
    database.close()
    whole.close()
  }
}
