import type { FastifyInstance } from 'fastify'
import { transaction } from './database'
import { hash } from './random'
import { channels, heldCommands, pushStreams } from './reach'
import { bindDevice, sessionOf } from './records/account/session'

interface ChannelQuery {
  token?: string
  deviceNo?: string
  login?: string
}

/** The two ways to reach a phone: the command channel and the push service. */
export function serveStreams(app: FastifyInstance) {
  app.get<{ Querystring: ChannelQuery }>(
    '/ws',
    {
      websocket: true,
      async preValidation(request, reply) {
        if (!sessionOf(request.query.token ?? '')) return reply.code(401).send()
      },
    },
    (socket, request) => {
      const { token = '', deviceNo, login } = request.query
      const session = sessionOf(token)
      if (!session) return socket.close()
      // The channel opened at the sign-in may have failed; those that follow it come without `login`.
      if (deviceNo && (login === 'true' || !session.deviceNo))
        transaction(() => bindDevice(session.sessionId, deviceNo))
      const leave = channels.add(session.userAccountNo, {
        token: hash(token),
        send: (frame) => socket.send(frame),
        close: () => socket.close(),
      })
      for (const frame of heldCommands(session.sessionId)) socket.send(frame)
      // By this phones notice a line that has gone silent.
      socket.on('message', (frame) => String(frame) === 'ping' && socket.send('pong'))
      socket.on('close', leave)
      socket.on('error', () => socket.terminate())
    },
  )

  app.get<{ Querystring: { clientId?: string } }>('/push', (request, reply) => {
    const { clientId } = request.query
    if (!clientId) return reply.code(400).send()
    reply.hijack()
    reply.raw.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
    reply.raw.write('retry: 1000\n\n')
    const leave = pushStreams.add(clientId, {
      send: (payload) => reply.raw.write(`data: ${JSON.stringify(payload)}\n\n`),
    })
    // Networks forget connections on which nothing is said for minutes; phones notice those that have gone silent.
    const sign = setInterval(() => reply.raw.write('event: sign\ndata:\n\n'), 30_000)
    request.raw.on('close', () => {
      clearInterval(sign)
      leave()
    })
  })
}
