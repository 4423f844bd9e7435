import { lastPart } from '@rules/addresses'
import { downloadFile } from './download'
import { fileUrl, openFile, openFolder, readFile, releaseUrl, removeEntry, writeFile } from './disk'
import { placeOf } from './paths'

export { downloadFile } from './download'
export { fileUrl, keepTemporary, readFile, releaseUrl } from './disk'
export { extensionOf } from './paths'

/** No file operation fails its caller: what went wrong is logged, and `otherwise` is the answer. */
async function attempt<Result>(path: string, otherwise: Result, run: () => Promise<Result>): Promise<Result> {
  try {
    return await run()
  } catch (error) {
    console.warn('file operation failed', path, error)
    return otherwise
  }
}

const succeeds = (path: string, run: () => Promise<unknown>) =>
  attempt(path, false, async () => {
    await run()
    return true
  })

/** What a browser's own element tells of a picture, sound or film once it can read it. */
async function measure<Element extends HTMLImageElement | HTMLMediaElement>(path: string, element: Element) {
  const url = await fileUrl(path)
  try {
    await new Promise((resolve, reject) => {
      element.addEventListener(element instanceof HTMLImageElement ? 'load' : 'loadedmetadata', resolve)
      element.addEventListener('error', () => reject(new Error('unreadable')))
      element.src = url
    })
    return element
  } finally {
    releaseUrl(url)
  }
}

const imageInfo = async (path: string) => {
  const { naturalWidth: width, naturalHeight: height } = await measure(path, new Image())
  return { path, width, height }
}

const isRooted = (path: string) => path.startsWith('_')

async function copy(path: string, folder: string, newName: string) {
  const file = await readFile(path)
  // Below the root of the source, unless the source is one that a chooser gave.
  const { root } = placeOf(isRooted(path) ? path : folder)
  const copied = [root.slice(0, -1), ...placeOf(folder).parts, newName || lastPart(path)].join('/')
  if (copied !== path) await writeFile(copied, file)
  return copied
}

/** Files below `_doc/` (the app's own), `_www/` (of the build), `_documents/` and `_downloads/`. */
export const $fileUtil = {
  createFile: (path: string) => succeeds(path, () => openFile(path, true)),

  getFileInfo: (path: string, create = false, parse = false) =>
    attempt<{ fileEntry: FileSystemHandle | null; fileContent: unknown }>(
      path,
      { fileEntry: null, fileContent: null },
      async () => {
        const folder = await openFolder(path).catch(() => null)
        if (folder) return { fileEntry: folder, fileContent: null }
        const fileEntry = await openFile(path, create)
        const text = await (await fileEntry.getFile()).text()
        return { fileEntry, fileContent: parse && text ? JSON.parse(text) : text }
      },
    ),

  getDirectoryFiles: (folder: string) =>
    attempt<FileSystemHandle[]>(folder, [], async () => Array.fromAsync((await openFolder(folder)).values())),

  checkFileExists: (path: string) => readFile(path).then(Boolean, () => false),

  async checkMediaFileExist(path: string, kind: string) {
    if (!path || (kind !== 'image' && kind !== 'video')) return false
    const element = kind === 'image' ? new Image() : document.createElement('video')
    return measure(path, element).then(Boolean, () => false)
  },

  updateFile: (path: string, create: boolean, content: string) =>
    succeeds(path, async () => {
      await openFile(path, create)
      await writeFile(path, content)
    }),

  /** Starts a download for a picture that is not there yet. */
  async downImLogo(address: string, path: string) {
    if (!address || !path || (await $fileUtil.checkFileExists(path))) return false
    void downloadFile(address, path)
  },

  getAudioInfo: (path: string) =>
    attempt(path, null, async () => ({ duration: (await measure(path, new Audio())).duration })),
  getFileSize: (path: string) => attempt(path, 1000, async () => (await readFile(path)).size),
  getImageInfo: (path: string) => attempt(path, null, () => imageInfo(path)),

  moveFileToDir: (path: string, folder: string, newName: string) =>
    succeeds(path, async () => {
      if ((await copy(path, folder, newName)) !== path) await removeEntry(path)
      await new Promise((resolve) => setTimeout(resolve, 100))
    }),
  copyFileToDir: (path: string, folder: string, newName: string) =>
    succeeds(path, () => copy(path, folder, newName)),

  deletDiretory: (folder: string) => succeeds(folder, () => removeEntry(folder)),
  clearDiretory: (folder: string) => void succeeds(folder, () => removeEntry(folder)),
  deleteFile: (path: string) => succeeds(path, () => removeEntry(path)),
}
