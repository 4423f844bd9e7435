import type { FastifyInstance } from 'fastify'
import { transaction } from './database'
import { channels, pushStreams } from './reach'
import { bindDevice, renewableSessionOf, sessionOf } from './records/session'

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
        if (!renewableSessionOf(request.query.token ?? '')) return reply.code(401).send()
      },
    },
    (socket, request) => {
      const { token = '', deviceNo, login } = request.query
      const session = renewableSessionOf(token)
      if (!session) return socket.close()
      // The channel opened at the sign-in may have failed; those that follow it come without `login`.
      // An ended token still opens the channel, but takes no pushes away from the phone that gets them.
      if (deviceNo && ((login === 'true' && sessionOf(token)) || !session.deviceNo))
        transaction(() => bindDevice(session.sessionId, deviceNo))
      const { sessionId, userAccountNo } = session
      const channel = {
        sessionId,
        userAccountNo,
        send: (frame: string) => socket.send(frame),
        close: () => socket.close(),
      }
      channels.add(channel)
      // By this phones notice a line that has gone silent.
      socket.on('message', (frame) => String(frame) === 'ping' && socket.send('pong'))
      socket.on('close', () => channels.delete(channel))
      socket.on('error', () => socket.terminate())
    },
  )

  app.get<{ Querystring: { clientId?: string } }>('/push', (request, reply) => {
    const { clientId } = request.query
    if (!clientId) return reply.code(400).send()
    reply.hijack()
    reply.raw.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
    reply.raw.write('retry: 1000\n\n')
    const stream = {
      deviceNo: clientId,
      send: (payload: object) => reply.raw.write(`data: ${JSON.stringify(payload)}\n\n`),
    }
    pushStreams.add(stream)
    // Networks forget connections on which nothing is said for minutes.
    const sign = setInterval(() => reply.raw.write(':\n\n'), 30_000)
    request.raw.on('close', () => {
      clearInterval(sign)
      pushStreams.delete(stream)
    })
  })
}
