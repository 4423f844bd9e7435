import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, expect, test } from 'vitest'
import { endServers, startProcess } from './process'

const data = mkdtempSync(path.join(tmpdir(), 'vemo-test-'))
const start = () => startProcess(data)

async function post(url: string, body: object, token = '') {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
  return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json()
}

afterEach(async () => {
  await endServers()
  rmSync(data, { recursive: true, force: true })
})

test('a server killed while it writes starts again with every answered change', async () => {
  const answered: { phone: string; token: string }[] = []
  let phones = 13700000000

  for (const round of [1, 2]) {
    const { end, address } = await start()
    const write = async () => {
      for (;;) {
        const phone = String(phones++)
        const { token } = await post(`${address}/test-aids/signIn`, { phone })
        answered.push({ phone, token })
      }
    }
    const writers = Array.from({ length: 8 }, () => write().catch(() => {}))
    while (answered.length < round * 100) await wait(5)
    await end()
    await Promise.all(writers)
  }

  const { address } = await start()
  for (const { phone, token } of answered) {
    const { data } = await post(`${address}/vemo/api/app/v1/account/getAccountBase`, {}, token)
    expect(data?.nickName).toBe(`用户${phone.slice(-4)}`)
  }
}, 180_000)

test('a second server in the same folder leaves the records of the first alone', async () => {
  const { address } = await start()
  await expect(start()).rejects.toThrow('did not start')
  const { token } = await post(`${address}/test-aids/signIn`, { phone: '13700000000' })
  expect(await post(`${address}/vemo/api/app/v1/account/getAccountBase`, {}, token)).toMatchObject({
    code: 1,
  })
}, 180_000)
