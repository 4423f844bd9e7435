/** The statement that writes many rows, and its one value; a row with the key of a stored one replaces it. */
export function replacing(
  table: string,
  rows: Record<string, unknown>[],
): [statement: string, values: string[]] {
  const columns = Object.keys(rows[0]!)
  const names = columns.map((column) => `"${column}"`).join()
  const fields = columns.map((_, place) => `value ->> ${place}`).join()
  // Row by row: one call for all of 100,000 rows takes three times as long.
  const lists = rows.map((row) => JSON.stringify(columns.map((column) => row[column])))
  return [`insert or replace into "${table}" (${names}) select ${fields} from jsonb_each(?)`, [`[${lists}]`]]
}
