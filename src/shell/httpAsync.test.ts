import { expect, test, vi } from 'vitest'

vi.stubGlobal('location', { origin: 'http://vemo.test' })
vi.stubGlobal('localStorage', { getItem: () => null })
const { httpAsync } = await import('./httpAsync')

test('a look-up gives the reply, and one of its own when none comes', async () => {
  const reply = { code: 0, msg: '没有此组织' }
  vi.stubGlobal('fetch', async () => Response.json(reply))
  expect((await httpAsync({ url: '/a' })).data).toEqual(reply)
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  expect((await httpAsync({ url: '/a' })).data).toMatchObject({ code: -1, msg: '网络请求失败' })
})
