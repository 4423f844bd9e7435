import { assetUrl } from '../assets'
import { placeOf } from './paths'

/**
 * Files just chosen, taken or made: they have a path like all others, and are gone after a reload. Over plain http,
 * where the browser keeps no private files, these are the only ones.
 */
const temporary = new Map<string, File>()

/** Keeps a file for this run and gives its path, whose ending tells the true type. */
export function keepTemporary(blob: Blob, extension: string) {
  const name = `${crypto.getRandomValues(new Uint32Array(2)).join('')}.${extension}`
  const path = `_doc/temp/${name}`
  // A chosen file is uploaded under the name that the person knows it by.
  temporary.set(path, blob instanceof File ? blob : new File([blob], name, { type: blob.type }))
  return path
}

/** The folder of a path, which must be there unless it is to be made. */
export async function folderOf(parts: string[], root: string, create = false) {
  let folder = await navigator.storage.getDirectory()
  for (const name of [root.slice(1, -1), ...parts])
    folder = await folder.getDirectoryHandle(name, { create: create || folder.name === '' })
  return folder
}

export async function openFolder(path: string, create = false) {
  const { root, parts } = placeOf(path)
  return folderOf(parts, root, create)
}

export async function openFile(path: string, create = false) {
  const { root, parts } = placeOf(path)
  const folder = await folderOf(parts.slice(0, -1), root, create)
  return folder.getFileHandle(parts.at(-1) ?? '', { create })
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

/** Writes the whole content at once: until it is complete, the path holds what it held before. */
export async function writeFile(path: string, content: Blob | string) {
  const writer = await (await openFile(path, true)).createWritable()
  try {
    await writer.write(content)
  } catch (error) {
    await writer.abort()
    throw error
  }
  await writer.close()
}

export async function removeEntry(path: string) {
  if (temporary.delete(path)) return
  const { root, parts } = placeOf(path)
  const name = parts.pop()
  const folder = await folderOf(parts, root)
  if (name) return folder.removeEntry(name, { recursive: true })
  for await (const name of folder.keys()) await folder.removeEntry(name, { recursive: true })
}

/** An address that pictures, sounds and films can be shown from. Release it when it is no longer shown. */
export const fileUrl = async (path: string) => URL.createObjectURL(await readFile(path))
export const releaseUrl = (url: string) => URL.revokeObjectURL(url)
