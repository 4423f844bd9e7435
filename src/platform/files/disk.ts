import { lastPart } from '@rules/addresses'
import { assetUrl } from '../assets'
import { workerTasks } from '../worker-tasks'
import { folderOf, openFile } from './handles'
import { placeOf } from './paths'
import type { Write } from './write-worker'

/**
 * Files just chosen, taken or made, and those that the phone had no room for: they have a path like all others, and are
 * gone after a reload. Over plain http, where the browser keeps no private files, these are the only ones.
 */
const temporary = new Map<string, File>()

/** Where their paths lie. */
const chosen = '_doc/temp'

/** Keeps a file for this run and gives its path, whose ending tells the true type. */
export function keepTemporary(blob: Blob, extension: string) {
  const name = `${crypto.getRandomValues(new Uint32Array(2)).join('')}.${extension}`
  const path = `${chosen}/${name}`
  // A chosen file is uploaded under the name that the person knows it by.
  temporary.set(path, blob instanceof File ? blob : new File([blob], name, { type: blob.type }))
  return path
}

/** Reads a file from wherever its path says; fails when there is none. */
export async function readFile(path: string): Promise<File> {
  const kept = temporary.get(path)
  if (kept) return kept
  const { root, parts } = placeOf(path)
  if (root !== '_www/') return (await openFile(path)).getFile()
  const response = await fetch(assetUrl(parts.join('/')))
  if (!response.ok) throw new Error(`no such file: ${path}`)
  const blob = await response.blob()
  return new File([blob], parts.at(-1)!, { type: blob.type })
}

/** Whether a file is there with its content. One that was being written when the app was closed is there, but empty. */
export const isWhole = (path: string) =>
  readFile(path).then(
    ({ size }) => size > 0,
    () => false,
  )

/** Until the new content is complete, the file keeps the old one. */
async function replaceContent(file: FileSystemFileHandle, content: Blob | string) {
  const writer = await file.createWritable()
  try {
    await writer.write(content)
  } catch (error) {
    await writer.abort()
    throw error
  }
  await writer.close()
}

/** Older iPhones let only a worker write. */
const writeInWorker = workerTasks<Write>(
  () => new Worker(new URL('./write-worker.ts', import.meta.url), { type: 'module' }),
)

export async function writeFile(path: string, content: Blob | string) {
  const file = await openFile(path, true)
  if ('createWritable' in file) await replaceContent(file, content)
  else await writeInWorker({ path, content: new Blob([content]) })
  temporary.delete(path)
}

/** Writes a file; where there is no room for it, its path holds it for this run. */
export async function writeOrHold(path: string, content: Blob) {
  try {
    await writeFile(path, content)
  } catch (error) {
    console.warn('the phone cannot keep the file', path, error)
    // What was written of it would be taken for the whole.
    await removeFile(path).catch(() => {})
    temporary.set(path, new File([content], lastPart(path), { type: content.type }))
  }
}

/** Whether a file is there for this run only. */
export const isHeld = (path: string) => temporary.has(path)

export async function removeFile(path: string) {
  if (temporary.delete(path)) return
  const { name } = await openFile(path)
  const { root, parts } = placeOf(path)
  await (await folderOf(root, parts.slice(0, -1))).removeEntry(name)
}

/** Removes a folder with everything in it. The roots stay. */
export async function removeFolder(path: string) {
  const { root, parts } = placeOf(path)
  const name = parts.pop()
  if (!name) throw new Error('this folder stays')
  await (await folderOf(root, parts)).removeEntry(name, { recursive: true })
}

const copies = new Map<string, Promise<string>>()
/** A file is shown as it is; whoever sends it waits for its copy, and sends that. */
export const sendInstead = (path: string, copy: Promise<string>) => void copies.set(path, copy)
export const fileToSend = async (path: string) =>
  readFile((await copies.get(path)?.catch(() => undefined)) ?? path)

/** A chosen file outlives a reload, as it is to be sent; its path stays the same. */
export async function keepChosen(path: string) {
  if (temporary.has(path)) await writeFile(path, await fileToSend(path))
}
/** To be called when nobody needs those any more; there may be none. */
export const dropKeptChoices = () => removeFolder(chosen).catch(() => {})

/** An address that pictures, sounds and films can be shown from. Release it when it is no longer shown. */
export const fileUrl = async (path: string) => URL.createObjectURL(await readFile(path))
export const releaseUrl = (url: string) => URL.revokeObjectURL(url)
