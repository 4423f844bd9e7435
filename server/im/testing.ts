import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { once } from 'node:events'

/** A way to a server that can be cut: a phone's network. */
export async function createNetwork(port: () => number) {
  const sockets = new Set<Socket>()
  let works = true
  const server = createServer((near) => {
    if (!works) return near.destroy()
    const far = connect(port())
    for (const [one, other] of [
      [near, far],
      [far, near],
    ] as const) {
      sockets.add(one)
      one.pipe(other)
      one.on('error', () => {})
      one.on('close', () => {
        sockets.delete(one)
        other.destroy()
      })
    }
  })
  server.listen(0)
  await once(server, 'listening')
  const cut = () => sockets.forEach((socket) => socket.destroy())
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    /** Ends all connections; new ones can be made at once. */
    cut,
    /** Lets nothing more through the connections there are, and tells nobody. */
    swallow: () => sockets.forEach((socket) => socket.unpipe().pause()),
    /** Ends all connections, and lets none be made until it is switched on. */
    switch(on: boolean) {
      works = on
      if (!on) cut()
    },
    close() {
      cut()
      server.close()
    },
  }
}
