import { lastPart } from '@rules/addresses'
import { downloadFile } from './download'
import { fileUrl, readFile, releaseUrl, removeFile, removeFolder, writeFile } from './disk'
import { openFile, openFolder } from './handles'
import { placeOf } from './paths'
import { wait } from '../wait'

export { downloadFile } from './download'
export {
  dropKeptChoices,
  fileUrl,
  isHeld,
  isWhole,
  keepChosen,
  keepTemporary,
  readFile,
  releaseUrl,
  sendInstead,
  writeOrHold,
} from './disk'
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

async function videoInfo(path: string) {
  const {
    duration,
    videoWidth: width,
    videoHeight: height,
  } = await measure(path, document.createElement('video'))
  return { duration, width, height }
}

async function audioInfo(path: string) {
  // Some browsers never end decoding what is no sound.
  await measure(path, new Audio())
  // What the browser has recorded does not say how long it is, or names only its first part.
  const sound = await (await readFile(path)).arrayBuffer()
  return { duration: (await new OfflineAudioContext(1, 1, 8000).decodeAudioData(sound)).duration }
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
    attempt<{ fileEntry: FileSystemHandle | File | null; fileContent: unknown }>(
      path,
      { fileEntry: null, fileContent: null },
      async () => {
        const folder = await openFolder(path).catch(() => null)
        if (folder) return { fileEntry: folder, fileContent: null }
        if (create) await openFile(path, true)
        const fileEntry = await readFile(path)
        const text = await fileEntry.text()
        return { fileEntry, fileContent: parse && text ? JSON.parse(text) : text }
      },
    ),

  getDirectoryFiles: (folder: string) =>
    attempt(folder, [], async () => {
      const entries: FileSystemHandle[] = []
      for await (const entry of (await openFolder(folder)).values()) entries.push(entry)
      return entries
    }),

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

  getAudioInfo: (path: string) => attempt(path, null, () => audioInfo(path)),
  getVideoInfo: (path: string) => attempt(path, null, () => videoInfo(path)),
  getFileSize: (path: string) => attempt(path, 1000, async () => (await readFile(path)).size),
  getImageInfo: (path: string) => attempt(path, null, () => imageInfo(path)),

  moveFileToDir: (path: string, folder: string, newName: string) =>
    succeeds(path, async () => {
      if ((await copy(path, folder, newName)) !== path) await removeFile(path)
      await wait(100)
    }),
  copyFileToDir: (path: string, folder: string, newName: string) =>
    succeeds(path, () => copy(path, folder, newName)),

  deletDiretory: (folder: string) => succeeds(folder, () => removeFolder(folder)),
  clearDiretory: (folder: string) => void succeeds(folder, () => removeFolder(folder)),
  deleteFile: (path: string) => succeeds(path, () => removeFile(path)),
}
