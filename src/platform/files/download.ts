import { writeFile } from './disk'

interface DownloadOptions {
  /** The part that has arrived, from 0 to 1; not told when the server does not say how much comes. */
  onProgress?: (part: number) => void
  timeout?: number
}

/** Fetches a file to a path, which changes only when all has arrived. Tells whether it has. */
export async function downloadFile(
  url: string,
  path: string,
  { onProgress, timeout = 60000 }: DownloadOptions = {},
) {
  try {
    const response = await fetch(url, { signal: AbortSignal.timeout(timeout) })
    if (response.status !== 200 || !response.body) throw new Error(`status ${response.status}`)
    const total = Number(response.headers.get('content-length'))
    let arrived = 0
    const count = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, controller) {
        arrived += chunk.length
        if (total) onProgress?.(Math.min(1, arrived / total))
        controller.enqueue(chunk)
      },
    })
    const body = onProgress ? response.body.pipeThrough(count) : response.body
    const type = response.headers.get('content-type') ?? ''
    await writeFile(path, new Blob([await new Response(body).blob()], { type }))
    return true
  } catch (error) {
    console.warn('download failed', path, error)
    return false
  }
}
