import { $sqliteDbUtil, type Values } from '@/platform/database'
import { replacing } from '@/platform/database/replacing'

const opening = new Set<string>()

/** Opens a database, as `openSqliteDb` does, unless it is open; what is asked of it meanwhile waits. Gives its name. */
export function opened(name: string, statements: string[], afterLoss?: string) {
  const path = `_doc/sqliteDB/${name}.db`
  if (!opening.has(name) && !$sqliteDbUtil.isOpenSqliteDb(name, path)) {
    opening.add(name)
    void $sqliteDbUtil.openSqliteDb(name, path, statements, afterLoss).finally(() => opening.delete(name))
  }
  return name
}

/** What a column holds. Flags are stored as "true" and "false", marks as "true" and "", records as JSON. */
type Kind = 'key' | 'text' | 'integer' | 'flag' | 'mark' | 'json'

const declared = (kind: Kind) => (kind === 'integer' ? 'integer' : kind === 'key' ? 'text not null' : 'text')

function stored(kind: Kind, value: unknown) {
  if (kind === 'flag') return String(!!value)
  if (kind === 'mark') return value ? 'true' : ''
  if (kind === 'json') return value ? JSON.stringify(value) : ''
  return value ?? ''
}

function parsed(text: unknown) {
  try {
    return text && JSON.parse(String(text))
  } catch {
    return ''
  }
}

function read(kind: Kind, value: unknown) {
  if (kind === 'flag' || kind === 'mark') return value === 'true'
  return kind === 'json' ? parsed(value) : value
}

/** A table described by its columns, from which its statements and its records follow. */
export function table<Entry extends object>(name: string, columns: Record<string, Kind>) {
  const kinds = Object.entries(columns)
  const keys = Object.keys(columns).filter((column) => columns[column] === 'key')
  const rowsOf = (entries: object[]) =>
    entries.map((entry) =>
      Object.fromEntries(
        kinds.map(([column, kind]) => [column, stored(kind, entry[column as keyof typeof entry])]),
      ),
    )
  return {
    /** One that an older build has made gets the columns that it lacks. */
    create: [
      `create table if not exists ${name} (
        ${kinds.map(([column, kind]) => `"${column}" ${declared(kind)}`)}, primary key (${keys}))`,
      ...kinds.map(([column, kind]) => `alter table ${name} add column "${column}" ${declared(kind)}`),
    ],

    /** Writes entries all at once; one with the key of a stored one replaces it. */
    write: (database: string, entries: object[]) =>
      $sqliteDbUtil.replaceRows(database, name, rowsOf(entries)),
    /** The same as a step of a transaction. */
    writing: (entries: object[]) => replacing(name, rowsOf(entries)),

    /** The entries that a condition finds; null when they cannot be read. */
    async find(database: string, condition = '', values: Values = []) {
      const query = `select * from ${name} ${condition}`
      const rows = await $sqliteDbUtil.executeSelectSql(database, query, values)
      return (
        rows?.map(
          (row) =>
            Object.fromEntries(kinds.map(([column, kind]) => [column, read(kind, row[column])])) as Entry,
        ) ?? null
      )
    },
  }
}
