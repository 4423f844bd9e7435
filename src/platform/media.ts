import type { Compression } from './compress-worker'
import { $fileUtil, extensionOf, fileUrl, keepTemporary, readFile, releaseUrl, writeOrHold } from './files'
import { toast } from './toast'
import { workerTasks } from './worker-tasks'

export interface ChosenImage {
  path: string
  /** In bytes. */
  size: number
}

type Source = 'album' | 'camera'

interface ChooserOptions {
  count?: number
  sourceType?: Source[]
}

const endingOf = ({ name, type }: File) =>
  type ? type.replace(/^(image|video)\//, '').replace('jpeg', 'jpg') : extensionOf(name)

/** Opens the phone's own chooser, which offers album and camera. Nothing is chosen when the person cancels. */
async function choose(accept: string, count: number, sourceType: Source[]) {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = count > 1
  input.hidden = true
  if (!sourceType.includes('album')) input.capture = 'environment'
  // Some phones forget a chooser that stands nowhere.
  document.body.append(input)
  await new Promise((resolve) => {
    input.onchange = input.oncancel = resolve
    input.click()
  })
  input.remove()
  return [...(input.files ?? [])]
}

export async function chooseImage({ count = 9, sourceType = ['album', 'camera'] }: ChooserOptions = {}) {
  const files = await choose('image/*', count, sourceType)
  if (files.length > count) toast(`最多只能选择${count}张图片`)
  return files
    .slice(0, count)
    .map((file): ChosenImage => ({ path: keepTemporary(file, endingOf(file)), size: file.size }))
}

interface ChosenVideo {
  tempFilePath: string
  /** In seconds. */
  duration: number
  /** In bytes. */
  size: number
  width: number
  height: number
}

async function describe(film: File): Promise<ChosenVideo> {
  const tempFilePath = keepTemporary(film, extensionOf(film.name) || endingOf(film))
  const info = await $fileUtil.getVideoInfo(tempFilePath)
  return { tempFilePath, size: film.size, ...(info ?? { duration: 0, width: 0, height: 0 }) }
}

/**
 * A film from the album, or one that is taken now; nothing when the person cancels. iPhones hand over QuickTime: up to
 * `maxDuration`, in seconds, it becomes an mp4, which every phone plays.
 */
export async function chooseVideo(source: Source, maxDuration: number) {
  const [film] = await choose('video/*', 1, [source])
  if (!film) return
  const chosen = await describe(film)
  if (extensionOf(chosen.tempFilePath) !== 'mov' || chosen.duration > maxDuration) return chosen
  try {
    const { toMp4 } = await import('./film')
    return await describe(await toMp4(film))
  } catch (error) {
    console.warn('the film stays as it is', error)
    return chosen
  }
}

/** Writes what a canvas shows to a new file. */
export async function canvasToTempFile(canvas: HTMLCanvasElement, type: 'jpg' | 'png', quality = 0.92) {
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, type === 'jpg' ? 'image/jpeg' : 'image/png', quality),
  )
  if (!blob) throw new Error('the canvas gives no picture')
  return keepTemporary(blob, type)
}

/** Apart from the screen, which large photos would hold up, and one by one, since each takes much room. */
const compress = workerTasks<Compression, Blob>(
  () => new Worker(new URL('./compress-worker.ts', import.meta.url), { type: 'module' }),
)

/** A new, smaller file of the same picture. `quality` goes from 0 to 100, and no side gets longer than `side`. */
export async function compressImage(path: string, quality: number, side?: number) {
  const photo = await readFile(path)
  const smaller = await compress({ photo, quality: quality / 100, side })
  return keepTemporary(new File([smaller], photo.name, { type: smaller.type }), 'jpg')
}

/** The same picture, drawn anew where it only has the name of a JPEG or PNG, as many from the web do. */
export async function asJpegOrPng(path: string) {
  const start = new Uint8Array(await (await readFile(path)).slice(0, 4).arrayBuffer())
  return /^(\xff\xd8\xff|\x89PNG)/.test(String.fromCharCode(...start)) ? path : compressImage(path, 90)
}

/** Albums take no drawings: what one shows, in so many pixels that it can still be enlarged. */
async function photographed(drawing: Blob) {
  const image = new Image()
  image.src = URL.createObjectURL(drawing)
  try {
    await image.decode()
    const [width, height] = [image.naturalWidth * 2, image.naturalHeight * 2]
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    canvas.getContext('2d')!.drawImage(image, 0, 0, width, height)
    return await readFile(await canvasToTempFile(canvas, 'png'))
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

/** Saves a shown picture for the person, and gives the name it was saved under; empty when that failed. */
export async function saveImageToPhotosAlbum(address: string) {
  try {
    const response = await fetch(address)
    if (!response.ok) throw new Error(`status ${response.status}`)
    const shown = await response.blob()
    const blob = shown.type === 'image/svg+xml' ? await photographed(shown) : shown
    const link = document.createElement('a')
    link.href = URL.createObjectURL(blob)
    link.download = `Vemo${Date.now()}.${endingOf(new File([], '', { type: blob.type }))}`
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 60000)
    return link.download
  } catch (error) {
    console.warn('could not save the picture', error)
    return ''
  }
}

async function drawFirstFrame(film: string, path: string) {
  const video = document.createElement('video')
  const url = await fileUrl(film).catch(() => '')
  try {
    await new Promise((resolve, reject) => {
      video.addEventListener('loadeddata', resolve)
      video.addEventListener('error', () => reject(new Error('unreadable')))
      Object.assign(video, { muted: true, playsInline: true, preload: 'auto', src: url })
      // Phones load nothing of a film that nobody asks for.
      video.load()
    })
    const { videoWidth: width, videoHeight: height } = video
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    canvas.getContext('2d')!.drawImage(video, 0, 0)
    const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.8))
    if (!blob) throw new Error('the canvas gives no picture')
    await writeOrHold(path, blob)
    return { width, height }
  } catch (error) {
    console.warn('a film gives no first picture', film, error)
  } finally {
    releaseUrl(url)
  }
}

const drawn = new Map<string, ReturnType<typeof drawFirstFrame>>()

/**
 * Writes the first picture of a film as a JPEG and gives its measures, or nothing when the film cannot be read. It is
 * written once for all who ask meanwhile: a picture whose file changes is no longer shown.
 */
export function saveFirstFrame(film: string, path: string) {
  const running = drawn.get(path) ?? drawFirstFrame(film, path).finally(() => drawn.delete(path))
  drawn.set(path, running)
  return running
}
