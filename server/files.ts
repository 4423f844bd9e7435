import { randomUUID } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { UploadedFile } from './call'

const pictures = fileURLToPath(new URL('seed/pictures', import.meta.url))

/** Files that browsers may show, told by their first bytes. Everything else is only offered to be saved. */
const types: [extension: string, start: RegExp][] = [
  ['jpg', /^\xff\xd8\xff/],
  ['png', /^\x89PNG\r\n\x1a\n/],
  ['gif', /^GIF8[79]a/],
  ['webp', /^RIFF.{4}WEBP/s],
  ['avif', /^.{4}ftypavi/s],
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

export let uploadFolder = ''

/** Serves uploads from `uploads`, and the pictures of the sample data, to every origin and never as a page. */
export async function serveFiles(app: FastifyInstance, uploads: string) {
  uploadFolder = path.resolve(uploads)
  mkdirSync(uploadFolder, { recursive: true })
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
  await app.register(fastifyStatic, { ...options, root: uploadFolder, prefix: '/files/' })
}

export function extensionOf(bytes: Buffer, name: string) {
  const start = bytes.toString('latin1', 0, 32)
  const known = types.find(([, pattern]) => pattern.test(start))?.[0]
  // A name may lie about a type that browsers show, so only harmless endings are taken from it.
  return known ?? /\.(docx?|xlsx?|pptx?|txt|zip|rar|7z|apk|csv)$/i.exec(name)?.[1]?.toLowerCase() ?? 'bin'
}

/** Keeps a file; gives the address under which it can be read. */
export function keepFile(bytes: Buffer, name: string) {
  const file = `${randomUUID()}.${extensionOf(bytes, name)}`
  const place = path.join(uploadFolder, file)
  try {
    writeFileSync(place, bytes)
  } catch (error) {
    rmSync(place, { force: true })
    throw error
  }
  return `/files/${file}`
}

/** Reads what a call brings: its fields, and its files, which are kept. */
export async function receive(request: FastifyRequest) {
  if (!request.isMultipart()) return { ask: request.body ?? {}, files: [] }
  const ask: Record<string, unknown> = {}
  const files: UploadedFile[] = []
  try {
    for await (const part of request.parts()) {
      if (part.type === 'field') {
        ask[part.fieldname] = part.value
        continue
      }
      const bytes = await part.toBuffer()
      const url = keepFile(bytes, part.filename)
      files.push({ field: part.fieldname, name: part.filename, url, size: bytes.length })
    }
  } catch (error) {
    discard(files)
    // The form broke off, or is none.
    throw Object.assign(error as Error, /multipart/i.test(String(error)) && { statusCode: 400 })
  }
  return { ask, files }
}

/** Removes the files of a call that was refused. */
export function discard(files: readonly UploadedFile[]) {
  for (const file of files) rmSync(path.join(uploadFolder, path.basename(file.url)), { force: true })
}
