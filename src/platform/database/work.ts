import { holdDatabases } from './held'
import type { Operations } from './worker'

interface Task {
  resolve(result: unknown): void
  reject(error: unknown): void
}

const tasks = new Map<number, Task>()
let tasksMade = 0
let loading: Worker | undefined
let worker: Promise<Worker> | undefined
/** Once it is there, work goes out at once, and not only when the page that asks is drawn. */
let running: Worker | undefined
let whenLost = () => {}
let whenDamaged: (name: string) => void = () => {}

/** Has the worker load before there is work: that takes longer than all that it does at the start. */
export function prepareDatabases() {
  if (loading) return loading
  const started = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' })
  started.onmessage = ({ data: { id, result, error, damaged } }) => {
    if (damaged) return whenDamaged(damaged)
    const task = tasks.get(id)
    tasks.delete(id)
    error === undefined ? task?.resolve(result) : task?.reject(error)
  }
  started.onerror = (event) => {
    started.terminate()
    loading = worker = running = undefined
    whenLost()
    for (const task of tasks.values()) task.reject(event.message || 'the database worker did not load')
    tasks.clear()
  }
  return (loading = started)
}

/** Lets go of all files, for another page. */
export const leaveDatabases = () => loading?.terminate()

async function start() {
  await holdDatabases()
  // Asks the browser not to clear the app's data when the phone runs out of room.
  void navigator.storage?.persist?.()
  return prepareDatabases()
}

/** Has the worker do something; whatever is asked for first is done first. */
export async function work<Name extends keyof Operations>(
  operation: Name,
  ...args: Parameters<Operations[Name]>
): Promise<unknown> {
  worker ??= start()
  const ready = (running ??= await worker)
  return new Promise((resolve, reject) => {
    const id = ++tasksMade
    ready.postMessage({ id, operation, args })
    tasks.set(id, { resolve, reject })
  })
}

/** Says what to do when the worker is gone and every database with it. */
export const onWorkerLost = (listener: () => void) => (whenLost = listener)

/** Says what to do when a database is damaged. What can be read of it is saved first; the rest is lost. */
export const onDamaged = (listener: (name: string) => void) => (whenDamaged = listener)
