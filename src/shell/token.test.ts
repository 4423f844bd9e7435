import { storedKeys } from '@/test-phone'
import { beforeEach, expect, test, vi } from 'vitest'
import { $token } from './token'

const day = 86400
const now = () => Math.floor(Date.now() / 1000)

/** What the server answers; nothing when it cannot be reached. */
const answering = (reply?: object) =>
  vi.stubGlobal('fetch', async () => (reply ? Response.json(reply) : Promise.reject(new TypeError())))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  return () => vi.useRealTimers()
})

test('a pair counts on the phone until seven days after its expiry', () => {
  $token.setToken('t', now() - 6 * day)
  expect($token.checkLocalLoginState()).toBe(true)
  $token.setTokenAndRefresh('t', now() - 8 * day, 'r', now() - 8 * day)
  expect($token.checkLocalLoginState()).toBe(false)
  expect(storedKeys()).toEqual([])
})

test.each([
  ['a good pair', { code: 1, data: { tokenNew: false, token: 'new' } }, 0, true, 't'],
  ['a renewed pair', { code: 1, data: { tokenNew: true, token: 'new', tokenExpireTime: 9 } }, 0, true, 'new'],
  ['a refusal', { code: 0, data: null }, 0, false, 't'],
  ['an undecided server', { code: -100000, data: null }, 0, true, 't'],
  ['an undecided server, long expired', { code: -100000, data: null }, 8 * day, false, ''],
  ['no answer', undefined, 0, true, 't'],
])('the login check: %s', async (_, reply, expiredFor, signedIn, token) => {
  answering(reply)
  $token.setToken('t', now() - expiredFor)
  expect(await $token.checkLoginState()).toBe(signedIn)
  expect($token.getToken()).toBe(token)
})

test('a renewal is asked for once; who waits looks each second and gives up at the fifth look', async () => {
  expect(await $token.getTokenByRefresh()).toBe(2)
  $token.setTokenAndRefresh('t', now(), 'r', now())
  const renewed = { code: 1, data: { tokenNew: true, token: 'new', tokenExpireTime: now() } }
  const ask = vi.fn<(answer: (response: Response) => void) => void>()
  vi.stubGlobal('fetch', () => new Promise(ask))
  for (const [answeredAfter, outcome] of [
    [2500, 1],
    [4500, 2],
  ] as const) {
    ask.mockClear()
    const first = $token.getTokenByRefresh()
    const waiting = $token.getTokenByRefresh()
    await vi.advanceTimersByTimeAsync(answeredAfter)
    expect(ask).toHaveBeenCalledOnce()
    ask.mock.lastCall![0](Response.json(renewed))
    expect(await first).toBe(1)
    await vi.advanceTimersByTimeAsync(1000)
    expect(await waiting).toBe(outcome)
  }
  expect($token.getToken()).toBe('new')
})

test('a refused renewal takes the tokens, one without an answer leaves them', async () => {
  $token.setTokenAndRefresh('t', now(), 'r', now())
  answering()
  expect(await $token.getTokenByRefresh()).toBe(2)
  expect($token.getRefreshToken()).toBe('r')
  answering({ code: 0, data: null })
  expect(await $token.getTokenByRefresh()).toBe(2)
  expect(storedKeys()).toEqual([])
})
