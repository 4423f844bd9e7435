import { EventEmitter } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import type { IncomingMessage, Server } from 'node:http'
import path from 'node:path'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'

/** Addresses that the client draws itself. */
const pageRoute = /^\/(pages|e2e)\//

let root = ''

/** The file in which the build that is served now names its version; undefined where there is none. */
export function readVersion() {
  const file = path.join(root, 'version.json')
  return root && existsSync(file) ? readFileSync(file) : undefined
}

/** Serves the built client from `folder`. */
export async function serveClient(app: FastifyInstance, folder: string) {
  root = path.resolve(folder)
  if (!existsSync(root)) return
  await app.register(fastifyStatic, {
    root,
    cacheControl: false,
    setHeaders(reply, file) {
      const named = file.includes(`${path.sep}assets${path.sep}`)
      reply.header('Cache-Control', named ? 'public, max-age=31536000, immutable' : 'no-cache')
    },
  })
  app.setNotFoundHandler((request, reply) => {
    if (request.method === 'GET' && pageRoute.test(request.url)) return reply.sendFile('index.html')
    return reply.code(404).type('text/plain').send('Not found')
  })
}

/** The server's requests for a web socket, without those of the hot reload, which come to the same port. */
export function socketsBesidesVite(server: Server) {
  const others = new EventEmitter()
  server.on('upgrade', (request: IncomingMessage, ...rest) => {
    if (!request.headers['sec-websocket-protocol']?.startsWith('vite-'))
      others.emit('upgrade', request, ...rest)
  })
  return others as Server
}

/** Serves the client from its sources, with hot reload. */
export async function serveSources(app: FastifyInstance) {
  const { createServer } = await import('vite')
  const vite = await createServer({
    server: {
      middlewareMode: true,
      hmr: { server: app.server },
      // Nothing else is served: the records may lie in the same folder.
      fs: { allow: ['index.html', 'version.json', 'public', 'src', 'contract', 'rules', 'node_modules'] },
    },
  })
  app.addHook('onClose', () => vite.close())
  app.setNotFoundHandler((request, reply) => {
    if (request.method !== 'GET') return reply.code(404).type('text/plain').send('Not found')
    reply.hijack()
    vite.middlewares(request.raw, reply.raw)
  })
}
