// npm run bench [-- NAME]: one figure a line, those whose name begins with NAME.
import { chatPage } from './chat-page'
import { contacts } from './contacts'
import { chat, database } from './database'
import { messageDelivery } from './delivery'
import { finance } from './finance'
import { goods } from './goods'
import { goodsPage } from './goods-page'
import { orders } from './orders'
import { pages } from './pages'
import { providerSearch } from './provider-search'
import { quickGoods } from './quick-goods'
import { server } from './server'
import { start } from './start'

interface Figure {
  name: string
  median: number
  unit: string
  baseline: number
}
interface Benchmark {
  names: string[]
  run(): Promise<Figure[]>
}

const benchmarks: Benchmark[] = [
  start,
  pages,
  database,
  chat,
  chatPage,
  contacts,
  messageDelivery,
  server,
  providerSearch,
  goods,
  goodsPage,
  finance,
  quickGoods,
  orders,
]
const wanted = (name: string) => name.startsWith(process.argv[2] ?? '')

const chosen = benchmarks.filter((benchmark) => benchmark.names.some(wanted))
if (!chosen.length) {
  console.error(`There are: ${benchmarks.flatMap((benchmark) => benchmark.names).join(' ')}`)
  process.exitCode = 1
}
for (const benchmark of chosen)
  for (const { name, median, unit, baseline } of (await benchmark.run()).filter((figure) =>
    wanted(figure.name),
  ))
    console.log([name, median, unit, baseline].join('\t'))
