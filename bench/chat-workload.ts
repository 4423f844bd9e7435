/** What both sides of the comparison offer: the app's databases in the browser and a native SQLite. */
export interface ChatDatabase {
  run(statement: string, values?: unknown[]): Promise<unknown>
  select(query: string, values?: unknown[]): Promise<unknown[] | null>
  replaceRows(table: string, rows: Record<string, unknown>[]): Promise<unknown>
}

const rowsTotal = 100_000
const conversations = 200

const words =
  '报价 发货 明天 合同 样品 订单 付款 物流 仓库 客户 已经 收到 谢谢 请问 价格 数量 颜色 尺寸 好的 稍等'.split(
    ' ',
  )

/** One message as the app stores it. */
function message(number: number) {
  const text = Array.from(
    { length: 12 },
    (_, place) => words[(number * 7 + place * place * 3) % words.length],
  ).join('')
  const [me, other] = ['10000001', `2000${number % conversations}`]
  return {
    ID: `144115${number}-${1700000000 + number}`,
    myImUserId: me,
    targetImUserId: other,
    type: 'text',
    payload: JSON.stringify({ text: number % 1000 ? text : `${text}发票抬头` }),
    conversationID: `C2C${other}`,
    to: number % 2 ? me : other,
    from: number % 2 ? other : me,
    flow: number % 2 ? 'in' : 'out',
    time: 1700000000 + number,
    status: 'success',
    isRevoked: 'false',
    nick: `客户${number % conversations}`,
    avatar: `https://example.com/files/${number % conversations}.jpg`,
    isPeerRead: 'true',
    cloudCustomData: '',
  }
}

const columns = Object.keys(message(0))
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

async function timed(runs: number, task: (run: number) => Promise<unknown>) {
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    const start = performance.now()
    await task(run)
    times.push(performance.now() - start)
  }
  return median(times)
}

/** Writes, searches and reads years of chat history; gives the median of each in milliseconds. */
export async function chatWorkload(database: ChatDatabase) {
  const rows = Array.from({ length: rowsTotal }, (_, number) => message(number))
  const write = await timed(5, async () => {
    await database.run('drop table if exists im_message')
    await database.run(
      `create table im_message (${columns.map((name) => `"${name}" ${name === 'time' ? 'integer' : 'text'}`)}, primary key (ID))`,
    )
    await database.run('create index newest on im_message (conversationID, time)')
    await database.replaceRows('im_message', rows)
  })
  const search = await timed(15, async (run) => {
    const found = await database.select(
      `select * from im_message where myImUserId = ? and payload like ? and type = ? and isRevoked = 'false'
       order by time desc`,
      ['10000001', `{"text":"%${run % 2 ? '发票' : '抬头'}%"}`, 'text'],
    )
    if (found?.length !== rowsTotal / 1000) throw new Error(`the search found ${found?.length} messages`)
  })
  const newest = await timed(101, async (run) => {
    const found = await database.select(
      'select * from im_message where conversationID = ? order by time desc limit 20',
      [`C2C2000${run}`],
    )
    if (found?.length !== 20) throw new Error(`there were ${found?.length} newest messages`)
  })
  const single = await timed(51, (run) => database.replaceRows('im_message', [message(rowsTotal + run)]))
  return { write, search, newest, single }
}
