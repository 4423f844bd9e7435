import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { removeFolder } from '@/platform/files/disk'
import { openFolder } from '@/platform/files/handles'

const cache = '_doc/cache/'
const chatAvatars = '_doc/chat/user_info/userlogo/'
const lastTimeKey = 'cacheAutoLastTime'
const automaticPause = 15 * 24 * 60 * 60 * 1000

/** Runs on every file of a folder and of all folders below it. */
async function eachFile(
  folder: FileSystemDirectoryHandle,
  run: (file: FileSystemFileHandle, folder: FileSystemDirectoryHandle) => Promise<unknown>,
): Promise<void> {
  for await (const entry of folder.values())
    await (entry instanceof FileSystemDirectoryHandle
      ? eachFile(entry, run)
      : run(entry as FileSystemFileHandle, folder))
}

/** Removes a folder. One that was never made is as good as removed. */
const clear = (folder: string) =>
  removeFolder(folder).catch(async (error) => {
    if (await openFolder(folder).catch(() => null)) throw error
  })

/** The files that the app can fetch again: measured, and removed from time to time. */
export const cache_file_util = {
  /** Sets the page's `cacheFileSize`, in megabytes. */
  async calculateCacheSize(page: { cacheFileSize: number }) {
    let bytes = 0
    try {
      await eachFile(await openFolder(cache), async (file) => (bytes += (await file.getFile()).size))
      const { $decimalMath } = await import('@rules/money')
      page.cacheFileSize = $decimalMath.round(bytes / 1024 / 1024, 2).toNumber()
    } catch (error) {
      console.warn('could not measure the cache', error)
    }
  },

  /** 1 by itself, once in 15 days; 2 asked by the person, who is told. */
  clearCahce(mode: 1 | 2) {
    const last = storage.get<number>(lastTimeKey)
    if (mode === 1 && last && Date.now() < last + automaticPause) return
    clear(cache).then(
      () => mode === 2 && toast('缓存清理成功'),
      () => {},
    )
    storage.set(lastTimeKey, Date.now())
    clear(chatAvatars).catch(() => {})
  },

  async deleteCacheFile(folder: string) {
    try {
      await eachFile(await openFolder(folder), (file, parent) => parent.removeEntry(file.name))
    } catch (error) {
      console.warn('could not empty the folder', folder, error)
    }
  },
}
