import { placeOf } from './paths'

/** The folder below a root, which must be there unless it is to be made. */
export async function folderOf(root: string, parts: string[], create = false) {
  if (root === '_www/') throw new Error('the files of the build can only be read')
  let folder = await navigator.storage.getDirectory()
  for (const name of [root.slice(1, -1), ...parts])
    folder = await folder.getDirectoryHandle(name, { create: create || folder.name === '' })
  return folder
}

export async function openFolder(path: string) {
  const { root, parts } = placeOf(path)
  return folderOf(root, parts)
}

/** Folders of files opened before: each step on the way to one takes as long as opening the file itself. */
const folders = new Map<string, Promise<FileSystemDirectoryHandle>>()

export async function openFile(path: string, create = false) {
  const { root, parts } = placeOf(path)
  const name = parts.pop() ?? ''
  const open = async (folder: Promise<FileSystemDirectoryHandle>) =>
    (await folder).getFileHandle(name, { create })

  const place = root + parts.join('/')
  const known = folders.get(place)
  if (known) {
    try {
      return await open(known)
    } catch {
      // The folder may have been removed, or made, in the meantime.
    }
  }
  const folder = folderOf(root, parts, create)
  folders.set(place, folder)
  return open(folder)
}
