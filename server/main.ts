import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { networkInterfaces } from 'node:os'
import { createServer } from './app'
import { UnusableRecords } from './database'
import { samplePhones } from './seed/phones'

const { PORT = '8080', CLIENT = 'dist/client', TLS_KEY, TLS_CERT, TEST_AIDS } = process.env
// Two servers must never share their records, so each port has its own.
const { DATA = `data/${PORT}` } = process.env
const https = TLS_KEY && TLS_CERT ? { key: readFileSync(TLS_KEY), cert: readFileSync(TLS_CERT) } : undefined

// Who reads what is printed may go away, and the disk may be full: people are served all the same.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

/** SQLite's sign that the file is in use. */
const busy = 5

function stop(error: { code?: string; errcode?: number }): never {
  if (error.code === 'EADDRINUSE')
    console.error(`Port ${PORT} is taken. Name another one: PORT=8090 npm start`)
  else if (error.errcode === busy)
    console.error(`Another server uses the folder ${DATA}. Name another PORT, or another folder in DATA`)
  else console.error(error instanceof UnusableRecords ? error.message : error)
  process.exit(1)
}

const app = await createServer({
  data: DATA,
  client: CLIENT,
  dev: process.argv.includes('--dev'),
  testAids: TEST_AIDS === '1',
  https,
}).catch(stop)
await app.listen({ port: Number(PORT), host: '0.0.0.0' }).catch(stop)

const { port } = app.server.address() as AddressInfo
const hosts = Object.values(networkInterfaces())
  .flatMap((addresses) => addresses ?? [])
  .filter((address) => address.family === 'IPv4' && !address.internal)
for (const host of ['localhost', ...hosts.map((address) => address.address)])
  console.log(`Vemo: ${https ? 'https' : 'http'}://${host}:${port}`)
if (!https)
  console.log('Phones need HTTPS for camera, chat history and notifications: name TLS_CERT and TLS_KEY')
console.log(`Sign in with ${samplePhones.manager}: the SMS code appears right here`)

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => void app.close().then(() => process.exit()))
