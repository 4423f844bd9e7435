/** Has a worker of its own do tasks, one after the other. */
export function workerTasks<Task, Result = void>(start: () => Worker) {
  let worker: Worker | undefined
  let last: Promise<unknown> = Promise.resolve()

  const run = (task: Task) =>
    new Promise<Result>((resolve, reject) => {
      worker ??= start()
      worker.onmessage = ({ data: { result, error } }) => (error ? reject(new Error(error)) : resolve(result))
      worker.onerror = (event) => {
        worker = undefined
        reject(new Error(event.message || 'the worker did not load'))
      }
      worker.postMessage(task)
    })

  return (task: Task) => {
    const done = last.then(() => run(task))
    last = done.catch(() => {})
    return done
  }
}

/** The worker's side: says how a task is done. */
export function doTasks<Task>(run: (task: Task) => Promise<unknown>) {
  onmessage = async ({ data }) => {
    try {
      postMessage({ result: await run(data) })
    } catch (error) {
      postMessage({ error: String(error) })
    }
  }
}
