import type { chatWorkload } from './chat/workload'
import { nativeWorkload } from './chat/native'
import { onChatPage } from './site'

declare const window: Window & {
  run(): ReturnType<typeof chatWorkload>
  newest(): Promise<{ long: number; short: number }>
}

const round = (value: number) => Math.round(value * 100) / 100

/** The chat workload on the app's databases, in a browser. */
export const database = {
  names: ['database-search', 'database-newest', 'database-write', 'database-message'],
  async run() {
    const [ours, native] = [
      await onChatPage((page) => page.evaluate(() => window.run())),
      await nativeWorkload(),
    ]
    return (['search', 'newest', 'write', 'message'] as const).map((figure) => ({
      name: `database-${figure}`,
      median: round(ours[figure]),
      unit: 'ms',
      baseline: round(native[figure]),
    }))
  },
}

/** The newest page of a chat of 100,000 messages, against that of one of 100. */
export const chat = {
  names: ['chat-newest'],
  async run() {
    const { long, short } = await onChatPage((page) => page.evaluate(() => window.newest()))
    return [{ name: 'chat-newest', median: round(long), unit: 'ms', baseline: round(short) }]
  },
}
