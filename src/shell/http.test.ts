import '@/test-phone'
import { expect, test, vi } from 'vitest'
import { change } from './http'

test('a change that is sent again because no answer came is known to the server by its number', async () => {
  const ids: (string | null)[] = []
  const send = async (groupName: string, answered: boolean) => {
    vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: [string, string][] }) => {
      ids.push(new Headers(headers).get('Request-Id'))
      if (!answered) throw new TypeError('offline')
      return Response.json({ code: 1, msg: '', data: null })
    })
    await change('contacts-group/addGroup', { groupName, groupType: 5 }).catch(() => {})
    return ids.at(-1)
  }
  const lost = await send('货运', false)
  expect(await send('货运', false)).toBe(lost)
  expect(await send('货运', true)).toBe(lost)
  expect(await send('货运', false)).not.toBe(lost)

  // Another change in between may have undone the first.
  const earlier = ids.at(-1)
  await send('仓储', true)
  expect(await send('货运', true)).not.toBe(earlier)
  expect(new Set(ids).size).toBe(4)
})
