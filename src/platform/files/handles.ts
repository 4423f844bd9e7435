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

export async function openFile(path: string, create = false) {
  const { root, parts } = placeOf(path)
  const folder = await folderOf(root, parts.slice(0, -1), create)
  return folder.getFileHandle(parts.at(-1) ?? '', { create })
}
