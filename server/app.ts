import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import compress from '@fastify/compress'
import multipart from '@fastify/multipart'
import websocket from '@fastify/websocket'
import fastify from 'fastify'
import { serveApi } from './api'
import { validation } from './ask'
import { serveClient, serveSources, socketsBesidesVite } from './client'
import { closeDatabase, openDatabase, transaction } from './database'
import { serveFiles } from './files'
import { serveIm } from './im'
import { forgetOldMessages } from './im/forget'
import { forgetAnswers } from './once'
import { endOldTokens } from './records/account/session'
import { endCancelledAccounts } from './records/contacts/account-cancel'
import { reviewApplies } from './records/applying/org-apply'
import { agreeToOldRequests } from './records/trade/after-sales-changes'
import { takePayments } from './records/trade/money/payment-changes'
import { receiveQuickOrders } from './records/trade/quick/quick-order-changes'
import { settleOrders } from './records/trade/money/settlement'
import { endOverdueOrders } from './records/trade/mall/shop-order-changes'
import { seedOnce } from './seed'
import { settings } from './settings'
import { serveStreams } from './streams'

interface ServerOptions {
  /** The folder of records and uploads; without one nothing outlives the server. */
  data?: string
  /** The folder of the built client. */
  client?: string
  /** Serves the client from its sources instead. */
  dev?: boolean
  testAids?: boolean
  /** What is due happens by itself, a second later at most; without it, tests let it happen when they want. */
  works?: boolean
  https?: { key: Buffer; cert: Buffer }
}

const megabyte = 1024 * 1024

/** The whole server: records, API, files and client. Whoever makes it lets it listen, or calls it in memory. */
export async function createServer(options: ServerOptions = {}) {
  const { data, client, dev, testAids = false, works = true, https } = options
  settings.testAids = testAids
  const app = fastify({
    https: https ?? null,
    bodyLimit: 5 * megabyte,
    forceCloseConnections: true,
    // A proxy on this machine says for whom it calls.
    trustProxy: 'loopback',
    ajv: { customOptions: validation },
  })
  app.setErrorHandler((error: { statusCode?: number; code?: string; message: string }, request, reply) => {
    const status = error.statusCode ?? 500
    const hungUp = request.raw.readableAborted || error.code === 'ERR_STREAM_PREMATURE_CLOSE'
    if (status >= 500 && !hungUp) console.error(`${request.method} ${request.url.split('?')[0]}`, error)
    return reply
      .code(status)
      .type('text/plain')
      .send(status < 500 ? error.message : 'Server error')
  })

  openDatabase(data)
  seedOnce()

  const folder = data || mkdtempSync(path.join(tmpdir(), 'vemo-'))
  const every = (seconds: number, due: (() => unknown)[], run = transaction<unknown>) =>
    setInterval(() => {
      for (const work of due)
        try {
          run(work)
        } catch (error) {
          console.error(`${work.name} failed`, error)
        }
    }, seconds * 1000)
  // These take each record by itself.
  const perRecord = (seconds: number, due: (() => unknown)[]) => every(seconds, due, (work) => work())
  const startTimers = () => [
    every(60, [endOldTokens, forgetAnswers]),
    every(1, [forgetOldMessages]),
    perRecord(60, [endCancelledAccounts]),
    perRecord(1, [reviewApplies, takePayments, endOverdueOrders, receiveQuickOrders]),
    perRecord(1, [agreeToOldRequests, settleOrders]),
  ]
  // Money that has come while the server was down is taken before anybody reads that its order is overdue.
  if (works) takePayments()
  const timers = works ? startTimers() : []
  app.addHook('onClose', async () => {
    timers.forEach(clearInterval)
    closeDatabase()
    if (!data) rmSync(folder, { recursive: true })
  })

  await app.register(compress)
  await app.register(multipart, {
    // Goods can have a thousand kinds, each with a picture.
    limits: { fileSize: 100 * megabyte, parts: 1100, fieldSize: 5 * megabyte },
  })
  const sockets = { maxPayload: megabyte, ...(dev && { server: socketsBesidesVite(app.server) }) }
  await app.register(websocket, { options: sockets })
  serveStreams(app)
  serveIm(app)
  await serveFiles(app, folder)
  serveApi(app)
  if (testAids) (await import('./tests/aids')).serveTestAids(app)
  if (dev) await serveSources(app)
  else if (client) await serveClient(app, client)
  return app
}
