import type { PreparedStatement, Sqlite3Static, SqlValue } from '@sqlite.org/sqlite-wasm'

const utf8 = new TextDecoder('utf-8', { ignoreBOM: true })

/** Reads what a statement finds. The library's own way looks for the end of each text and takes twice as long. */
export function readRows({ wasm, capi }: Sqlite3Static, statement: PreparedStatement): SqlValue[][] {
  const { sqlite3_column_type, sqlite3_column_text, sqlite3_column_bytes } = wasm.exports
  const { pointer, columnCount } = statement
  const rows: SqlValue[][] = []
  while (statement.step()) {
    const row: SqlValue[] = []
    for (let column = 0; column < columnCount; column++) {
      if (sqlite3_column_type(pointer, column) === capi.SQLITE_TEXT) {
        const start = sqlite3_column_text(pointer, column)
        const end = start + sqlite3_column_bytes(pointer, column)
        row.push(utf8.decode(wasm.heap8u().subarray(start, end)))
      } else row.push(statement.get(column) as SqlValue)
    }
    rows.push(row)
  }
  return rows
}
