import type { ChatMessage } from '@/store/chatRecords'
import { $timDb } from '@/areas/im/database/timDb'
import { $sqliteDbUtil } from '@/platform/database'
import { chatWorkload, expectRows, median } from './workload'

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

const [peer, pageSize] = ['peer', 15]
const conversationID = `C2C${peer}`

async function fillChat(own: string, messages: number) {
  const all = Array.from({ length: messages }, (_, number) => ({
    ID: String(number).padStart(9, '0'),
    type: 'text',
    payload: { text: `第${number}条` },
    cloudCustomData: '',
    conversationID,
    flow: 'in',
    from: peer,
    to: own,
    time: 1700000000 + number,
    status: 'success',
    isRevoked: false,
  }))
  await $timDb.updateMessageDb(own, all as unknown as ChatMessage[])
}

/** How long the newest page of a long chat takes, and that of a short one, read in turns. */
async function newest() {
  await fillChat('long', 100_000)
  await fillChat('short', 100)
  const times: Record<string, number[]> = { long: [], short: [] }
  for (let run = 0; run < 200; run++)
    for (const own of ['long', 'short']) {
      const start = performance.now()
      expectRows(await $timDb.getMessageListLast(own, conversationID, pageSize), pageSize)
      times[own]!.push(performance.now() - start)
    }
  return { long: median(times.long!), short: median(times.short!) }
}
Object.assign(window, { run, newest })
