import type { Data, Path } from '@contract/index'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, vi } from 'vitest'

/** A phone without a browser, for unit tests. Import it first: it brings storage, a store and a told server. */
const stored = new Map<string, string>()
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
  removeItem: (key: string) => stored.delete(key),
})
vi.stubGlobal('location', { origin: 'http://vemo.test' })
vi.stubGlobal('requestAnimationFrame', setTimeout)

export const storedKeys = () => [...stored.keys()].sort()
/** The app is closed and opened again: only what is stored is left. */
export const restart = () => setActivePinia(createPinia())

/** What the server answers to a call: its data, or `refused`. Other calls get no answer. */
type Answers = { [P in Path]?: Data<P> | typeof refused | Promise<Data<P>> }
export const refused = { code: 0, msg: '没有权限', data: null }
let answers: Answers = {}
export const answer = (given: Answers) => Object.assign(answers, given)
/** Holds back the answer to a call; gives the function that hands it over. */
export function answerLater<P extends Path>(path: P) {
  let arrive!: (data: Data<P>) => void
  answer({ [path]: new Promise<Data<P>>((resolve) => (arrive = resolve)) } as Answers)
  return arrive
}
/** The calls sent, as "path orgCode {ask}". */
export const sent: string[] = []

vi.stubGlobal('fetch', async (url: URL, { body, headers }: { body: string; headers: [string, string][] }) => {
  const path = url.pathname.replace('/vemo/api/app/v1/', '') as Path
  sent.push(`${path} ${new Headers(headers).get('orgCode') ?? '-'} ${body}`)
  const given = await answers[path]
  if (given === undefined) throw new TypeError('offline')
  return Response.json(given === refused ? refused : { code: 1, msg: '', data: given })
})

beforeEach(() => {
  stored.clear()
  answers = {}
  sent.length = 0
  restart()
})
