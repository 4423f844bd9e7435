import { writeOrHold } from './disk'

interface DownloadOptions {
  /** The part that has arrived, from 0 to 1; not told when the server does not say how much comes. */
  onProgress?: (part: number) => void
  /** The longest time, in milliseconds, in which nothing may arrive. */
  timeout?: number
}

/** Fetches a file to a path, which changes only when all has arrived. Tells whether it has. */
export async function downloadFile(
  url: string,
  path: string,
  { onProgress, timeout = 60000 }: DownloadOptions = {},
) {
  const silence = new AbortController()
  const wait = () => setTimeout(() => silence.abort(new Error('nothing arrives any more')), timeout)
  let waiting = wait()
  try {
    const response = await fetch(url, { signal: silence.signal })
    if (response.status !== 200 || !response.body) throw new Error(`status ${response.status}`)
    const total = Number(response.headers.get('content-length'))
    let arrived = 0
    const watch = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, controller) {
        clearTimeout(waiting)
        waiting = wait()
        arrived += chunk.length
        if (total) onProgress?.(Math.min(1, arrived / total))
        controller.enqueue(chunk)
      },
    })
    const type = response.headers.get('content-type') ?? ''
    await writeOrHold(path, new Blob([await new Response(response.body.pipeThrough(watch)).blob()], { type }))
    return true
  } catch (error) {
    console.warn('download failed', path, error)
    return false
  } finally {
    clearTimeout(waiting)
  }
}
