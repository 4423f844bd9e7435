import sqlite3InitModule from '@sqlite.org/sqlite-wasm'
import { makeRows } from './_rows'
onmessage = async () => {
  try {
    const out: any = {}
    const sqlite = await sqlite3InitModule()
    const pool = await sqlite.installOpfsSAHPoolVfs({ directory: 'trial', initialCapacity: 24 })
    const rows = makeRows(100000)
    const columns = Object.keys(rows[0]!)
    const names = columns.map((c) => `"${c}"`).join()
    const T = async (n: string, f: () => any) => {
      const t = performance.now()
      const r = f()
      out[n] = Math.round((performance.now() - t) * 10) / 10
      return r
    }
    const json = JSON.stringify(rows.map((r: any) => columns.map((c) => r[c])))
    const jsonObj = JSON.stringify(rows)
    out.jsonMB = json.length / 1e6
    for (const kind of ['pool', 'memory'] as const) {
      const d = kind === 'pool' ? new pool.OpfsSAHPoolDb('/a.db') : new sqlite.oo1.DB(':memory:')
      d.exec('pragma locking_mode=exclusive; pragma journal_mode=truncate; pragma cache_size=-65536')
      const create = () => {
        d.exec('drop table if exists m')
        d.exec(
          `create table m (${columns.map((n) => `"${n}" ${n === 'time' ? 'integer' : 'text'}`)}, primary key (ID))`,
        )
        d.exec('create index newest on m (conversationID, time)')
      }
      for (let i = 0; i < 2; i++) {
        create()
        await T(kind + ' array ->>', () =>
          d.exec({
            sql: `insert or replace into m (${names}) select ${columns.map((_, i) => `value ->> ${i}`)} from json_each(?)`,
            bind: [json],
          }),
        )
        create()
        await T(kind + ' bound', () =>
          d.transaction(() => {
            const s = d.prepare(`insert or replace into m (${names}) values (${columns.map(() => '?')})`)
            for (const r of rows as any[]) s.bind(columns.map((c) => r[c])).stepReset()
            s.finalize()
          }),
        )
      }
      await T(kind + ' json only', () =>
        d.exec({ sql: `select sum(length(value)) from json_each(?)`, bind: [json] }),
      )
      await T(kind + ' json + extract 1', () =>
        d.exec({ sql: `select sum(length(value->>0)) from json_each(?)`, bind: [json] }),
      )
      await T(kind + ' json + extract all', () =>
        d.exec({
          sql: `select ${columns.map((_, i) => `sum(length(value->>${i}))`)} from json_each(?)`,
          bind: [json],
        }),
      )
      const one = JSON.stringify([columns.map((c) => 'x')])
      const ts = []
      for (let i = 0; i < 21; i++) {
        const t = performance.now()
        d.exec({
          sql: `insert or replace into m (${names}) values (${columns.map(() => '?')})`,
          bind: columns.map((c) => 'x' + i),
        })
        ts.push(performance.now() - t)
      }
      out[kind + ' single'] = ts.sort((a, b) => a - b)[10]
      const t2 = []
      for (let i = 0; i < 21; i++) {
        const t = performance.now()
        d.selectObjects(`select * from m where conversationID = ? order by time desc limit 20`, [
          'C2C2000' + i,
        ])
        t2.push(performance.now() - t)
      }
      out[kind + ' newest'] = t2.sort((a, b) => a - b)[10]
    }
    postMessage(out)
  } catch (e) {
    postMessage(String((e as any).stack))
  }
}
