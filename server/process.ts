import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'

const running = new Set<ChildProcess>()

/** Starts a server of its own, for tests that end one, and waits for the address that it prints. */
export async function startProcess(data: string) {
  const env = { ...process.env, PORT: '0', DATA: data, TEST_AIDS: '1', CLIENT: data }
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env })
  running.add(server)
  server.once('exit', () => running.delete(server))
  // It is listened to for as long as it runs: a server that cannot print ends.
  const address = await new Promise<string | undefined>((resolve) => {
    server.stdout.on('data', (text) => resolve(/http:\/\/localhost:\d+/.exec(String(text))?.[0]))
    server.once('exit', () => resolve(undefined))
  })
  if (!address) throw new Error('The server did not start')
  return { address, end: () => end(server) }
}

async function end(server: ChildProcess) {
  server.kill('SIGKILL')
  await once(server, 'exit')
}

export async function endServers() {
  for (const server of running) await end(server)
}
