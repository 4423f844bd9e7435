import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'

const running = new Set<ChildProcess>()

/** Starts a server of its own, for tests that end one, and waits for the address that it prints. */
export async function startProcess(data: string) {
  const env = { ...process.env, PORT: '0', DATA: data, TEST_AIDS: '1', CLIENT: data }
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env })
  running.add(server)
  server.once('exit', () => running.delete(server))
  let complaint = ''
  server.stderr.on('data', (text) => (complaint += text))
  const address = await new Promise<string | undefined>((resolve) => {
    server.stdout.on('data', (text) => resolve(/http:\/\/localhost:\d+/.exec(String(text))?.[0]))
    server.once('close', () => resolve(undefined))
  })
  if (!address) throw new Error(`The server did not start: ${complaint}`)
  return {
    address,
    end: () => end(server),
    /** Nobody reads any more what it prints. */
    leaveUnread() {
      server.stdout.destroy()
      server.stderr.destroy()
    },
  }
}

async function end(server: ChildProcess) {
  server.kill('SIGKILL')
  await once(server, 'exit')
}

export async function endServers() {
  for (const server of running) await end(server)
}
