import type { PageAsk } from '@contract/calls'
import { schema, sql, type Collection } from '../../../database'
import { pageOf } from '../../../page'
import { refuse } from '../../../refuse'

// Finance keeps no records: it sums those that are there. The indexes hold the amounts too, so that a sum reads nothing else.

export interface Sum {
  num: number
  money: number
}

/** SQL for an amount in fen, which add up without a rest, and for the `Sum` of many. */
const fen = (field: string) => `CAST(round((body ->> '${field}') * 100) AS INTEGER)`
export const sumOfField = (field: string) => `count(*) AS num, ifnull(sum(${fen(field)}), 0) / 100.0 AS money`

/** By these columns the amounts in a field are summed, of the records that fulfil a condition. */
export const sumIndex = (name: string, kind: string, columns: string[], field: string, condition: string) =>
  schema(`CREATE INDEX IF NOT EXISTS ${name} ON "${kind}" (${[...columns, fen(field)]}) WHERE ${condition}`)

/** How many rows some SQL finds; stops at `most`. */
export const countOf = (found: string, most: number, ...values: string[]) =>
  sql<Sum>(`SELECT count(*) AS num FROM (SELECT 1 ${found} LIMIT ?)`, ...values, most)[0]!.num

interface Moved<Entry> {
  kind: string
  records: Collection<Entry>
  /** The field that says whose money it is, the one with the amount, and the path of the time at which it moved. */
  owner: string
  field: string
  time: string
  /** SQL: which records count. */
  condition: string
}

/** Money that has moved: what somebody's comes to, in a month such as 2026-03 or ever, and its records, the newest first. */
export function ledger<Entry>(name: string, { kind, records, owner, field, time, condition }: Moved<Entry>) {
  const [whose, when] = [`body ->> '${owner}'`, `body ->> '${time}'`]
  sumIndex(name, kind, [whose, when], field, condition)
  const found = `WHERE ${condition} AND ${whose} = ? AND ${when} BETWEEN ? AND ?`
  /** The values for it: times begin with their month. */
  function valuesFor(code: string, month = '') {
    if (month && !/^\d{4}-\d\d$/.test(month)) throw refuse('请重新选择月份')
    return [code, month, `${month}~`]
  }

  return {
    sum: (code: string, month?: string) =>
      sql<Sum>(`SELECT ${sumOfField(field)} FROM "${kind}" ${found}`, ...valuesFor(code, month))[0]!,
    page(code: string, ask: PageAsk & { month?: string }) {
      const values = valuesFor(code, ask.month)
      // Those of earlier pages are passed in the index: their records are not read.
      const order = `ORDER BY ${when} DESC, seq DESC`
      const newest = `WHERE seq IN (SELECT seq FROM "${kind}" ${found} ${order} LIMIT ? OFFSET ?) ${order}`
      return pageOf(
        ask,
        (most) => countOf(`FROM "${kind}" ${found}`, most, ...values),
        (limit, skip) => records.select(newest, ...values, limit, skip),
      )
    },
  }
}
