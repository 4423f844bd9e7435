import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { DatabaseSync } from '@photostructure/sqlite'
import { afterEach, expect, test } from 'vitest'
import { endServers, startProcess } from './process'

const data = mkdtempSync(path.join(tmpdir(), 'vemo-test-'))
const start = () => startProcess(data)
const api = '/vemo/api/app/v1'

async function post(url: string, body: object, { token = '', id = '' } = {}) {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}`, 'request-id': id }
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
    const { data } = await post(`${address}${api}/account/getAccountBase`, {}, { token })
    expect(data?.nickName).toBe(`用户${phone.slice(-4)}`)
  }
}, 180_000)

test('a change that is sent again counts once, also with a new token and after a restart', async () => {
  const first = await start()
  const signIn = async (address: string, phone = '13700000000') =>
    (await post(`${address}/test-aids/signIn`, { phone })).token
  const add = (address: string, token: string) =>
    post(
      `${address}${api}/contacts-group/addGroup`,
      { groupName: '茶友', groupType: 1 },
      { token, id: 'one' },
    )
  const token = await signIn(first.address)
  const answers = [await add(first.address, token), await add(first.address, token)]
  answers.push(await add(first.address, await signIn(first.address)))
  await first.end()
  const { address } = await start()
  answers.push(await add(address, token))

  expect(answers[0].code).toBe(1)
  expect(answers).toEqual(Array(4).fill(answers[0]))
  const { data } = await post(`${address}${api}/friends/queryPersonalContacts`, {}, { token })
  expect(data.groupList).toEqual([answers[0].data])
  const other = await add(address, await signIn(address, '13700000001'))
  expect(other.data.contactsGroupId).not.toBe(answers[0].data.contactsGroupId)
}, 180_000)

test('a second server in the same folder leaves the records of the first alone', async () => {
  const { address } = await start()
  await expect(start()).rejects.toThrow('Another server uses the folder')
  const { token } = await post(`${address}/test-aids/signIn`, { phone: '13700000000' })
  expect(await post(`${address}${api}/account/getAccountBase`, {}, { token })).toMatchObject({
    code: 1,
  })
}, 180_000)

test('a server whose log cannot be written serves on', async () => {
  const { address, leaveUnread } = await start()
  leaveUnread()
  // Each of them prints its code.
  for (const phone of ['13700000001', '13700000002'])
    expect(await post(`${address}${api}/validate/getLoginSms`, { phone })).toMatchObject({ code: 1 })
}, 180_000)

test('a server does not begin anew where its records are damaged or gone', async () => {
  await (await start()).end()
  const file = path.join(data, 'vemo.db')
  // What it had only noted down beside the file goes into it.
  const database = new DatabaseSync(file)
  database.exec('PRAGMA journal_mode = delete')
  database.close()
  const records = readFileSync(file)
  records.fill(7, 8192, records.length / 2)
  writeFileSync(file, records)
  await expect(start()).rejects.toThrow('vemo.db is damaged')
  writeFileSync(file, 'no records')
  await expect(start()).rejects.toThrow('vemo.db is damaged')
  rmSync(file)
  await expect(start()).rejects.toThrow('vemo.db is empty')
}, 180_000)
