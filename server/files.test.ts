import { readdirSync, readFileSync } from 'node:fs'
import { request } from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { incoming, keep, kept, receive } from './files'
import { findByPhone } from './records/account/account'
import { samplePhones } from './seed/phones'
import { formWith, startServer } from './tests/testing'

const server = await startServer()
server.app.post('/keep', async (request) => {
  const { ask, files } = await receive(request, () => 'somebody')
  return { ask, files: files.map((file) => ({ ...file, place: '', url: keep(file) })) }
})
afterAll(() => server.app.close())

const picture = readFileSync(path.join(import.meta.dirname, 'seed/pictures/avatar-01.png'))
const stored = () => [readdirSync(kept), readdirSync(incoming)]

const form = (name: string, content: Buffer | string, ask: object) =>
  formWith(ask, { file: name }, new Uint8Array(Buffer.from(content)))

test.each([
  ['a picture under a wrong name', 'page.html', picture, 'image/png', false],
  [
    'a page that claims to be a picture',
    'photo.jpg',
    '<script>alert(1)</script>',
    'application/octet-stream',
    true,
  ],
  [
    'a drawing that may hold scripts',
    'a.svg',
    '<svg xmlns="..."><script/></svg>',
    'application/octet-stream',
    true,
  ],
  ['a text', 'note.txt', '你好', 'text/plain; charset=utf-8', true],
])('%s is kept and served as what it is', async (_, name, content, type, saved) => {
  const fields = { note: '备注', sex: 2, ids: ['1'] }
  const reply = await server.app.inject({
    method: 'POST',
    url: '/keep',
    ...(await form(name, content, fields)),
  })
  const { ask, files } = reply.json()
  expect(ask).toEqual(fields)
  expect(files).toEqual([expect.objectContaining({ field: 'file', name })])

  const served = await server.app.inject({
    url: files[0].url,
    headers: { origin: 'https://elsewhere.example' },
  })
  expect(served.rawPayload).toEqual(Buffer.from(content))
  expect(served.headers).toMatchObject({
    'content-type': type,
    'access-control-allow-origin': '*',
    'x-content-type-options': 'nosniff',
    ...(saved && { 'content-disposition': 'attachment' }),
  })
  expect('content-disposition' in served.headers).toBe(saved)
})

test('only what a call keeps stays, until it is replaced, and nobody leaves the folder', async () => {
  const before = stored()
  async function send(call: string, token: string, sent = form('a.png', picture, { qrcode: 'unknown' })) {
    const { payload, headers } = await sent
    return server.app.inject({
      method: 'POST',
      url: `/vemo/api/app/v1/${call}`,
      headers: { ...headers, authorization: `Bearer ${token}` },
      payload,
    })
  }
  const token = server.signIn(samplePhones.person)
  expect((await send('account/uploadUserLogo', '')).statusCode).toBe(401)
  expect((await send('login/phoneLogin', '')).statusCode).toBe(401)
  expect((await send('qrcode/recieveQrcode', token)).json().code).toBe(0)
  expect((await send('account/uploadUserLogo', token, form('a.png', 'text', {}))).json().code).toBe(0)
  await expect.poll(stored).toEqual(before)

  expect((await send('account/uploadUserLogo', token)).json().code).toBe(1)
  expect((await send('account/uploadUserLogo', token)).json().code).toBe(1)
  const portrait = path.basename(findByPhone(samplePhones.person)!.userLogo)
  await expect.poll(stored).toEqual([[...before[0]!, portrait].sort(), []])
  expect((await server.app.inject({ url: '/files/..%2f..%2fetc%2fpasswd' })).statusCode).not.toBe(200)
})

test('a picture that no phone can show is refused, and so is more than a person may send in a day', async () => {
  const token = server.signIn(samplePhones.person)
  const bomb = Buffer.from(picture)
  bomb.writeUInt32BE(20_000, 16)
  bomb.writeUInt32BE(20_000, 20)
  const sent = await form('a.png', bomb, {})
  const send = (length = sent.payload.length) =>
    server.app.inject({
      method: 'POST',
      url: '/vemo/api/app/v1/account/uploadUserLogo',
      headers: { ...sent.headers, authorization: `Bearer ${token}`, 'content-length': String(length) },
      payload: sent.payload,
    })
  const before = stored()
  expect((await send()).json()).toMatchObject({ code: 0, msg: '图片尺寸过大，请缩小后再上传' })
  await expect.poll(stored).toEqual(before)
  expect((await send(3 * 1024 ** 3)).json()).toMatchObject({ code: 0, msg: expect.stringContaining('明天') })
})

test('what broke off on its way does not count as sent', async () => {
  await server.app.listen({ port: 0 })
  const { port } = server.app.server.address() as AddressInfo
  const { payload, headers } = await form('a.png', picture, {})
  const authorization = `Bearer ${server.signIn(samplePhones.applicant)}`
  const url = '/vemo/api/app/v1/account/uploadUserLogo'
  const length = { 'content-length': 2 * 1024 ** 3 - 10 }
  const film = request({ port, method: 'POST', path: url, headers: { ...headers, ...length, authorization } })
  film.on('error', () => {}).write(payload.subarray(0, 500))
  await expect.poll(() => readdirSync(incoming)).toHaveLength(1)
  const send = async () =>
    (await server.app.inject({ method: 'POST', url, headers: { ...headers, authorization }, payload })).json()
  expect(await send()).toMatchObject({ code: 0, msg: expect.stringContaining('明天') })
  film.destroy()
  await expect.poll(send).toMatchObject({ code: 1 })

  // Nor is it a fault of the server, also when all has come and nobody waits for the answer.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const hangUps = Array.from({ length: 40 }, async (_, wait) => {
    const phone = request({ port, method: 'POST', path: url, headers: { ...headers, authorization } })
    phone.on('error', () => {}).end(payload)
    await new Promise((resolve) => phone.once('finish', resolve))
    await new Promise((resolve) => setTimeout(resolve, wait / 4))
    phone.destroy()
  })
  await Promise.all(hangUps)
  await expect.poll(() => readdirSync(incoming)).toEqual([])
  expect(logged.mock.calls).toEqual([])
})
