import { randomUUID } from 'node:crypto'
import { copyFileSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { open } from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Call, UploadedFile } from './call'
import { afterCommit, afterRollback } from './database'
import { headerLength, isPicture } from './picture-size'
import { refuse } from './refuse'
import { checkPixels, countUpload } from './upload-limits'

const pictures = fileURLToPath(new URL('seed/pictures', import.meta.url))

/** Files that browsers may show, told by their first bytes. Everything else is only offered to be saved. */
const types: [extension: string, start: RegExp][] = [
  ['jpg', /^\xff\xd8\xff/],
  ['png', /^\x89PNG\r\n\x1a\n/],
  ['gif', /^GIF8[79]a/],
  ['webp', /^RIFF.{4}WEBP/s],
  ['avif', /^.{4}ftypavi/s],
  ['bmp', /^BM.{4}\0{4}/s],
  ['pdf', /^%PDF-/],
  ['wav', /^RIFF.{4}WAVE/s],
  ['mp3', /^(ID3|\xff[\xe2-\xfb])/],
  ['aac', /^\xff[\xf0-\xf9]/],
  ['amr', /^#!AMR/],
  ['ogg', /^OggS/],
  ['webm', /^\x1aE\xdf\xa3/],
  ['m4a', /^.{4}ftypM4A/s],
  ['mov', /^.{4}ftypqt/s],
  ['mp4', /^.{4}ftyp/s],
]

const shown = new Set(types.map(([extension]) => extension))

/** Where kept files lie, and where those of calls that are not through. */
export let kept = ''
export let incoming = ''

/** Serves the files kept in `folder`, and the pictures of the sample data, to every origin and never as a page. */
export async function serveFiles(app: FastifyInstance, folder: string) {
  kept = path.resolve(folder, 'files')
  incoming = path.resolve(folder, 'incoming')
  rmSync(incoming, { recursive: true, force: true })
  for (const place of [kept, incoming]) mkdirSync(place, { recursive: true })
  const options = {
    decorateReply: false,
    index: false as const,
    cacheControl: false,
    setHeaders(reply: { header(name: string, value: string): unknown }, file: string) {
      reply.header('Access-Control-Allow-Origin', '*')
      reply.header('Cross-Origin-Resource-Policy', 'cross-origin')
      reply.header('X-Content-Type-Options', 'nosniff')
      reply.header('Cache-Control', 'public, max-age=31536000')
      if (!shown.has(path.extname(file).slice(1))) reply.header('Content-Disposition', 'attachment')
    },
  }
  await app.register(fastifyStatic, { ...options, root: pictures, prefix: '/files/seed/' })
  await app.register(fastifyStatic, { ...options, root: kept, prefix: '/files/' })
}

function typeOf(start: Buffer, name: string) {
  const known = types.find(([, pattern]) => pattern.test(start.toString('latin1', 0, 32)))?.[0]
  // A name may lie about a type that browsers show, so only harmless endings are taken from it.
  return known ?? /\.(docx?|xlsx?|pptx?|txt|zip|rar|7z|apk|csv)$/i.exec(name)?.[1]?.toLowerCase() ?? 'bin'
}

/** What a file is, by its content. Refuses a picture that is too large to be shown. */
async function checkedType(place: string, name: string) {
  const file = await open(place, 'r+')
  const read = async (length: number) => {
    const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(length), position: 0 })
    return buffer.subarray(0, bytesRead)
  }
  try {
    const type = typeOf(await read(32), name)
    if (isPicture(type)) checkPixels(type, await read(Math.min(headerLength, (await file.stat()).size)))
    // A record that outlives a power cut must not name an empty file.
    await file.datasync()
    return type
  } finally {
    await file.close()
  }
}

/**
 * What a call brings: its fields and its files. A form holds the fields as JSON in its part "ask"; only who is known may
 * send one.
 */
export async function receive(
  request: FastifyRequest,
  sender: () => string,
): Promise<Pick<Call<unknown>, 'ask' | 'files'>> {
  if (!request.isMultipart()) return { ask: request.body ?? {}, files: [] }
  try {
    const takeBack = countUpload(sender(), request.headers['content-length'])
    request.raw.once('close', () => request.raw.readableAborted && takeBack())
    const form = await request.saveRequestFiles({ tmpdir: incoming })
    const { ask } = form.values as { ask?: { value?: string } }
    const files: UploadedFile[] = []
    for (const { fieldname: field, filename: name, filepath: place } of form.files)
      files.push({ field, name, place, type: await checkedType(place, name) })
    return { ask: JSON.parse(ask?.value ?? '{}'), files }
  } catch (error) {
    // The phone takes no answer before it has sent everything.
    request.raw.resume()
    // Without a code it tells of a form that broke off, or is none. The files of a phone that hangs up are gone at once.
    const isFault = 'code' in (error as Error) && !request.raw.socket.destroyed
    throw Object.assign(error as Error, isFault ? {} : { statusCode: 400 })
  }
}

const keptFile = /^\/files\/([\w-]+\.(\w+))$/

const remove = (file: string) => rmSync(path.join(kept, file), { force: true })

/** Gives a new file its address, and its place for `put` to fill. It goes again with a call that is refused. */
function take(type: string, put: (place: string) => void) {
  const file = `${randomUUID()}.${type}`
  afterRollback(() => remove(file))
  put(path.join(kept, file))
  return `/files/${file}`
}

/** Keeps an uploaded file beyond its call; gives the address under which it can be read. */
export const keep = ({ place, type }: UploadedFile) => take(type, (target) => renameSync(place, target))

/** Keeps what the server wrote itself. */
export const keepContent = (content: Buffer, type: string) =>
  take(type, (target) => writeFileSync(target, content, { flush: true }))

/** Gives a kept file a second address, for a record that may outlive the first one. */
export function copy(address: string) {
  const [, file, type] = keptFile.exec(address) ?? []
  return file && type ? take(type, (place) => copyFileSync(path.join(kept, file), place)) : address
}

/** Removes a file that no record names any more. Addresses of other kinds are left alone. */
export function discard(address: string) {
  const [, file] = keptFile.exec(address) ?? []
  if (file) afterCommit(() => remove(file))
}

/** Keeps the picture in a form field, in place of the one before; refuses other files. */
export function keepPicture(files: readonly UploadedFile[], field: string, before = '') {
  const picture = files.find((file) => file.field === field)
  if (!picture || !/^(jpg|png)$/.test(picture.type)) throw refuse('请选择jpg或png格式的图片')
  discard(before)
  return keep(picture)
}

/** Keeps the first pictures of a form, whatever their fields are called. */
export const keepPictures = (files: readonly UploadedFile[], most = 3) =>
  files.slice(0, most).map((file) => keepPicture([file], file.field))
