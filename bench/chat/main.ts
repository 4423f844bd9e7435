import { $sqliteDbUtil } from '@/platform/database'
import { chatWorkload } from './workload'

const name = 'bench'

/** Runs the chat workload on the app's databases. */
async function run() {
  await $sqliteDbUtil.openSqliteDb(name, '_doc/sqliteDB/bench.db')
  return chatWorkload({
    run: (statement, values) => $sqliteDbUtil.executeSql(name, statement, values as []),
    select: (query, values) => $sqliteDbUtil.executeSelectSql(name, query, values as []),
    replaceRows: (table, rows) => $sqliteDbUtil.replaceRows(name, table, rows),
  })
}
Object.assign(window, { run })
