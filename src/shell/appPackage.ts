import type { AppPackage, AppVersion } from '@contract/app'
import { lastPart } from '@rules/addresses'
import { hex } from '@rules/hex'
import { downloadFile, readFile } from '@/platform/files'
import { retry } from '@/platform/retry'
import { fetchNextBuild } from '@/platform/service-worker'
import { build } from '@/platform/system'
import { server } from './post'

const timeout = 15_000

export const packagePath = ({ fileName }: AppVersion) => `_doc/cache/download/${lastPart(fileName)}`

/** Where the package, or the page that offers it, can be fetched. */
export const downloadAddress = ({ downloadUrl }: AppVersion) => new URL(downloadUrl, server.address).href

/** What a downloaded package says, if it is the very one that the server announced. */
async function readPackage(path: string, { fileHash }: AppVersion): Promise<AppPackage | undefined> {
  try {
    const bytes = await (await readFile(path)).arrayBuffer()
    const hash = hex(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)))
    return hash === fileHash ? JSON.parse(new TextDecoder().decode(bytes)) : undefined
  } catch {
    return undefined
  }
}

export const isDownloaded = async (record: AppVersion) => !!(await readPackage(packagePath(record), record))

/** Fetches the package; tells whether it has arrived as announced. */
export async function downloadPackage(record: AppVersion, onProgress?: (part: number) => void) {
  const arrived = await retry(() =>
    downloadFile(downloadAddress(record), packagePath(record), { timeout, onProgress }),
  )
  return arrived && isDownloaded(record)
}

/** Why an update was not installed. */
export const refusal = { damaged: 1, otherApp: 2, notNewer: 3, noBuild: 4 }

/**
 * Makes the next build ready, which runs from the next start on. The package only says what the build is: nothing of
 * it is ever run. Gives 0, or the code of a refusal.
 */
export async function installPackage(path: string, record: AppVersion) {
  const update = await readPackage(path, record)
  if (!update) return refusal.damaged
  if (update.appid !== build.appid) return refusal.otherApp
  if (!(Number(update.versionCode) > Number(build.versionCode))) return refusal.notNewer
  return (await fetchNextBuild()) ? 0 : refusal.noBuild
}
