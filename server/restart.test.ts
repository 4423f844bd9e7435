import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, expect, test } from 'vitest'

const data = mkdtempSync(path.join(tmpdir(), 'vemo-test-'))
const running = new Set<ChildProcess>()

/** Starts a server of its own and waits for the address it prints. */
async function start() {
  const env = { ...process.env, PORT: '0', DATA: data, TEST_AIDS: '1', CLIENT: data }
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env })
  running.add(server)
  server.once('exit', () => running.delete(server))
  for await (const line of server.stdout) {
    const address = /http:\/\/localhost:\d+/.exec(String(line))?.[0]
    if (address) return { server, address }
  }
  throw new Error('The server did not start')
}

async function post(url: string, body: object, token = '') {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
  return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json()
}

afterEach(async () => {
  for (const server of running) {
    server.kill('SIGKILL')
    await once(server, 'exit')
  }
  rmSync(data, { recursive: true, force: true })
})

test('a server killed while it writes starts again with every answered change', async () => {
  const answered: { phone: string; token: string }[] = []
  let phones = 13700000000

  for (const round of [1, 2]) {
    const { server, address } = await start()
    const write = async () => {
      for (;;) {
        const phone = String(phones++)
        const { token } = await post(`${address}/test-aids/signIn`, { phone })
        answered.push({ phone, token })
      }
    }
    const writers = Array.from({ length: 8 }, () => write().catch(() => {}))
    while (answered.length < round * 100) await wait(5)
    server.kill('SIGKILL')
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
