import { pathOfFiles } from '@contract/im-wire'
import type { FastifyInstance } from 'fastify'
import { now } from '../clock'
import { sql, transaction } from '../database'
import { discard, keep, receive } from '../files'
import { findIdentity, ownerOf } from '../records/identity/identity'
import { sessionBehind } from './signature'

/** Takes the files of messages from whoever proves a chat account. */
export function serveUploads(app: FastifyInstance) {
  app.post(
    pathOfFiles,
    {
      async onRequest({ headers }, reply) {
        const signature = /^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1] ?? ''
        if (!sessionBehind(String(headers['im-user']), signature)) return reply.code(401).send()
      },
    },
    async (request, reply) => {
      const sender = findIdentity(String(request.headers['im-user']))!
      const [file] = (await receive(request, () => ownerOf(sender))).files
      if (!file) return reply.code(400).send()
      const url = transaction(() => {
        const kept = keep(file)
        sql('INSERT INTO imFile VALUES (?, ?, ?)', kept, String(request.headers['im-user']), now())
        return kept
      })
      return { url }
    },
  )
}

/** The addresses of the files in a message. */
export const filesIn = (payload: object) =>
  JSON.stringify(payload).match(/(?<=")\/files\/[\w-]+\.\w+(?=")/g) ?? []

/** Removes files that their owner had sent. */
export function removeFiles(owner: string, urls: string[]) {
  const remove = 'DELETE FROM imFile WHERE url = ? AND owner = ? RETURNING url'
  for (const url of urls) for (const file of sql<{ url: string }>(remove, url, owner)) discard(file.url)
}

/** Removes files that came so many seconds ago for a message that never did. */
export function forgetUnusedFiles(age: number) {
  const old = sql<{ url: string }>('DELETE FROM imFile WHERE time <= ? RETURNING url', now() - age)
  for (const { url } of old) discard(url)
}
