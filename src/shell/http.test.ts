import { restart, storedKeys } from '@/test-phone'
import { beforeEach, expect, test, vi } from 'vitest'
import { keepTemporary } from '@/platform/files/disk'
import { shownToast } from '@/platform/toast'
import { change, read } from './http'
import { session } from './session'
import { $token } from './token'

/** A server that answers when it is told to. */
let answers = false
let id: string | null = null
let again: string | null = null
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: [string, string][] }) => {
    id = new Headers(headers).get('Request-Id')
    again = new Headers(headers).get('Begun-Again')
    if (!answers) throw new TypeError('offline')
    return Response.json({ code: 1, msg: '', data: null })
  })
  return () => vi.useRealTimers()
})

/** The number that a change is sent with. */
async function numberOf(send: () => Promise<unknown>, answered = false) {
  answers = answered
  await send().catch(() => {})
  return id
}
const addGroup = (groupName: string, answered = false) =>
  numberOf(() => change('contacts-group/addGroup', { groupName, groupType: 5 }), answered)

test('each change without an answer keeps its number, over a new start too, until it is answered', async () => {
  const [freight, store] = [await addGroup('货运'), await addGroup('仓储')]
  expect(freight).not.toBe(store)
  // The phone has sent each of them twice by itself.
  expect(again).toBeNull()
  restart()
  expect(await addGroup('货运')).toBe(freight)
  expect(again).toBe('1')
  expect(await addGroup('仓储', true)).toBe(store)
  expect(await addGroup('货运', true)).toBe(freight)
  expect(storedKeys()).toEqual([])
  expect(await addGroup('货运', true)).not.toBe(freight)
})

test('a change is new when another one of these records, or half an hour, has come between', async () => {
  const first = await addGroup('货运')
  await addGroup('仓储', true)
  const second = await addGroup('货运')
  expect(second).not.toBe(first)
  vi.advanceTimersByTime(30 * 60_000)
  expect(await addGroup('货运')).not.toBe(second)
})

test('a photo that is chosen again is the same, another one is not', async () => {
  const send = (content: string) => {
    const uri = keepTemporary(new Blob([content]), 'jpg')
    return numberOf(() => change('account/uploadUserLogo', {}, { files: [{ name: 'file', uri }] }))
  }
  const first = await send('one')
  expect(await send('one')).toBe(first)
  expect(await send('two')).not.toBe(first)
})

test('the disk holds nothing that was asked, and nothing at all of codes', async () => {
  await numberOf(() => change('validate/checkBundlingPhoneSms', { phone: '13800000001', code: '123456' }))
  expect(storedKeys()).toEqual([])
  await numberOf(() => change('account/updateUserName', { userName: '林晓梅' }))
  const kept = storedKeys().map((key) => localStorage.getItem(key))
  expect(kept).toHaveLength(1)
  expect(kept[0]).not.toContain('林晓梅')
})

test('a line that is cut once is not noticed, one that stays cut is at once', async () => {
  let cuts = 1
  const numbers = new Set<string | null>()
  vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: [string, string][] }) => {
    numbers.add(new Headers(headers).get('Request-Id'))
    if (cuts-- > 0) throw new TypeError('network changed')
    return Response.json({ code: 1, msg: '', data: 'done' })
  })
  expect(await change('contacts-group/addGroup', { groupName: '货运', groupType: 5 })).toBe('done')
  expect(numbers.size).toBe(1)
  cuts = 2
  await expect(change('contacts-group/addGroup', { groupName: '仓储', groupType: 5 })).rejects.toThrow()
})

test('where nothing comes back the person is told after ten seconds, and the phone goes on trying for a minute', async () => {
  const numbers: (string | null)[] = []
  vi.stubGlobal('fetch', (_: URL, { headers }: { headers: [string, string][] }) => {
    numbers.push(new Headers(headers).get('Request-Id'))
    return new Promise((_, fail) => setTimeout(fail, 15_000))
  })
  const sent = change('contacts-group/addGroup', { groupName: '货运', groupType: 5 })
  const failed = expect(sent).rejects.toThrow('no answer')
  await vi.advanceTimersByTimeAsync(9000)
  expect(shownToast.value).toBeUndefined()
  await vi.advanceTimersByTimeAsync(2000)
  expect(shownToast.value?.title).toBe('网络较慢，正在继续尝试')
  await vi.advanceTimersByTimeAsync(50_000)
  await failed
  expect(shownToast.value).toBeUndefined()
  expect(numbers).toEqual(Array(4).fill(numbers[0]))
})

test('a login that nobody has renewed yet is not said to be over', async () => {
  $token.setTokenAndRefresh('ended', 0, 'good', 9_999_999_999)
  let renews = false
  vi.stubGlobal('fetch', async (url: URL, { headers }: { headers: [string, string][] }) => {
    if (url.pathname.endsWith('getTokenByRefreshToken')) {
      if (!renews) throw new TypeError('offline')
      return Response.json({ code: 1, msg: '', data: { tokenNew: true, token: 'new', tokenExpireTime: 1 } })
    }
    const ended = new Headers(headers).get('Authorization') === 'Bearer ended'
    return Response.json(
      { code: ended ? -401 : 1, msg: ended ? '登录已失效' : '', data: 3 },
      { status: ended ? 401 : 200 },
    )
  })
  await expect(read('shoppingcart/getShoppingcartNum', {})).rejects.toThrow('no answer')
  renews = true
  expect(await read('shoppingcart/getShoppingcartNum', {})).toBe(3)
})

test('who has signed out meanwhile reads nothing of a slow network', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  void change('contacts-group/addGroup', { groupName: '货运', groupType: 5 })
  session.end()
  await vi.advanceTimersByTimeAsync(11_000)
  expect(shownToast.value).toBeUndefined()
})
