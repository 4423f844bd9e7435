import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { receive, uploadFolder } from './files'
import { samplePhones } from './seed/phones'
import { startServer } from './testing'

const server = await startServer()
server.app.post('/upload', (request) => receive(request))
afterAll(() => server.app.close())

const picture = readFileSync(path.join(import.meta.dirname, 'seed/pictures/avatar-01.png'))

function form(name: string, content: Buffer | string, fields: Record<string, string> = {}) {
  const data = new FormData()
  for (const [key, value] of Object.entries(fields)) data.append(key, value)
  data.append('file', new Blob([new Uint8Array(Buffer.from(content))]), name)
  return data
}

async function upload(...entry: Parameters<typeof form>) {
  const reply = await server.app.inject({ method: 'POST', url: '/upload', payload: form(...entry) })
  return reply.json<Awaited<ReturnType<typeof receive>>>()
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
  const { ask, files } = await upload(name, content, { note: '备注' })
  expect(ask).toEqual({ note: '备注' })
  expect(files).toEqual([
    {
      field: 'file',
      name,
      size: Buffer.from(content).length,
      url: expect.stringMatching(/^\/files\/[\w-]+\.\w+$/),
    },
  ])
  const served = await server.app.inject({
    url: files[0]!.url,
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

test('nothing of a refused call is kept, and nobody leaves the folder', async () => {
  const before = readdirSync(uploadFolder)
  const send = (token: string) =>
    server.app.inject({
      method: 'POST',
      url: '/vemo/api/app/v1/qrcode/recieveQrcode',
      headers: { authorization: `Bearer ${token}` },
      payload: form('a.png', picture, { qrcode: 'unknown' }),
    })
  expect((await send('')).statusCode).toBe(401)
  expect((await send(server.signIn(samplePhones.person))).json().code).toBe(0)
  expect(readdirSync(uploadFolder)).toEqual(before)
  expect((await server.app.inject({ url: '/files/..%2f..%2fetc%2fpasswd' })).statusCode).not.toBe(200)
})
