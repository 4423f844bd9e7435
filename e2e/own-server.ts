import { spawn, type ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import path from 'node:path'

/** The built client of the test build. */
export const clientFolder = process.env.CLIENT ?? 'dist/e2e'

const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, () => {
      const { port } = probe.address() as AddressInfo
      probe.close(() => resolve(port))
    })
  })

/** A script that puts a clock forward. */
export const laterBy = (days: number) =>
  `{ const now = Date.now; Date.now = () => now() + ${days * 24 * 3600_000} }`

/** A server of one test alone, which may be killed and started again with its records. */
export async function ownServer(folder = clientFolder) {
  const port = await freePort()
  const data = mkdtempSync(path.join(tmpdir(), 'vemo-'))
  const address = `http://localhost:${port}`
  let running: ChildProcess | undefined

  const answers = () => fetch(address).then(Boolean, () => false)
  /** Starts it, as if so many days had passed. */
  async function start(days = 0) {
    const env = { ...process.env, PORT: String(port), DATA: data, CLIENT: folder, TEST_AIDS: '1' }
    const clock = `data:text/javascript,${laterBy(days)}`
    running = spawn('node', ['--import', clock, '--import', 'tsx', 'server/main.ts'], {
      env,
      stdio: ['ignore', 'ignore', 'inherit'],
    })
    while (!(await answers())) await new Promise((resolve) => setTimeout(resolve, 50))
  }
  async function kill() {
    const ended = new Promise((resolve) => running?.once('exit', resolve))
    running?.kill('SIGKILL')
    await ended
  }
  async function remove() {
    await kill()
    rmSync(data, { recursive: true })
  }

  await start()
  return { address, data, start, kill, remove }
}
