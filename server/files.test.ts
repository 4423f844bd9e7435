import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { incoming, keep, kept, receive } from './files'
import { findByPhone } from './records/account/account'
import { samplePhones } from './seed/phones'
import { startServer } from './testing'

const server = await startServer()
server.app.post('/keep', async (request) => {
  const { ask, files } = await receive(request)
  return { ask, files: files.map((file) => ({ ...file, place: '', url: keep(file) })) }
})
afterAll(() => server.app.close())

const picture = readFileSync(path.join(import.meta.dirname, 'seed/pictures/avatar-01.png'))
const stored = () => [readdirSync(kept), readdirSync(incoming)]

function form(name: string, content: Buffer | string, ask: object) {
  const data = new FormData()
  data.append('ask', JSON.stringify(ask))
  data.append('file', new Blob([new Uint8Array(Buffer.from(content))]), name)
  return data
}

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
    payload: form(name, content, fields),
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
  const send = (call: string, token: string, payload = form('a.png', picture, { qrcode: 'unknown' })) =>
    server.app.inject({
      method: 'POST',
      url: `/vemo/api/app/v1/${call}`,
      headers: { authorization: `Bearer ${token}` },
      payload,
    })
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
