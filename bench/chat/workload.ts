/** What both sides of the comparison offer: the app's databases in a browser, and a native SQLite. */
interface ChatDatabase {
  run(statement: string, values?: string[]): Promise<unknown>
  select(query: string, values: string[]): Promise<unknown[] | null>
  replaceRows(table: string, rows: Record<string, unknown>[]): Promise<unknown>
}

const messages = 100_000
const chats = 200
const words = ['报价', '发货', '明天', '合同', '样品', '订单', '付款', '物流', '仓库', '客户', '谢谢', '请问']

/** One message in a thousand asks for an invoice. */
function message(number: number) {
  const text = words.map((_, place) => words[(number * 7 + place * place) % words.length]).join('')
  const [me, other] = ['10000001', `2000${number % chats}`]
  return {
    ID: `message-${number}`,
    myImUserId: me,
    targetImUserId: other,
    type: 'text',
    payload: JSON.stringify({ text: number % 1000 ? text : `${text}发票` }),
    conversationID: `C2C${other}`,
    to: number % 2 ? me : other,
    from: number % 2 ? other : me,
    flow: number % 2 ? 'in' : 'out',
    time: 1700000000 + number,
    status: 'success',
    isRevoked: 'false',
    nick: `客户${number % chats}`,
    avatar: `https://example.com/files/${number % chats}.jpg`,
    isPeerRead: 'true',
    cloudCustomData: '',
  }
}

const columns = Object.keys(message(0)).map((name) => `"${name}" ${name === 'time' ? 'integer' : 'text'}`)
const createTable = `create table im_message (${columns}, primary key (ID))`
const createIndex = 'create index newest on im_message (conversationID, time)'
const search = `select * from im_message where payload like ? and isRevoked = 'false' order by time desc`
const newest = 'select * from im_message where conversationID = ? order by time desc limit 20'

export const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

/** Runs a task several times; gives the middle of the times it took, in milliseconds. */
async function time(runs: number, task: (run: number) => Promise<unknown>, prepare = async () => {}) {
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    await prepare()
    const start = performance.now()
    await task(run)
    times.push(performance.now() - start)
  }
  return median(times)
}

export function expectRows(rows: unknown[] | null, count: number) {
  if (rows?.length !== count) throw new Error(`${rows?.length} rows in place of ${count}`)
}

/** Writes years of chat history, searches a text in all of it, reads a chat's newest messages, adds one. */
export async function chatWorkload(database: ChatDatabase) {
  const all = Array.from({ length: messages }, (_, number) => message(number))
  const emptyTable = async () => {
    await database.run('drop table if exists im_message')
    await database.run(createTable)
    await database.run(createIndex)
  }
  return {
    write: await time(5, () => database.replaceRows('im_message', all), emptyTable),
    search: await time(15, async () =>
      expectRows(await database.select(search, ['{"text":"%发票%"}']), messages / 1000),
    ),
    newest: await time(101, async (run) => expectRows(await database.select(newest, [`C2C2000${run}`]), 20)),
    message: await time(51, (run) => database.replaceRows('im_message', [message(messages + run)])),
  }
}
