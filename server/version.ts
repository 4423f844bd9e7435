import { createHash } from 'node:crypto'
import type { AppCalls, AppPackage, AppVersion } from '@contract/app'
import { readVersion } from './client'

/** What `version.json` may say beside the numbers: any field of the record that phones get. */
type Version = AppPackage & Partial<AppVersion>

/** The version of the build that is served, for a phone that runs an older one; null where nobody is to be asked. */
export function latestVersion(running: AppCalls['app/getAppVersionLast']['ask']): AppVersion | null {
  const file = readVersion()
  if (!file) return null
  const { appid, version, versionCode, updateMode, ...fields }: Version = JSON.parse(file.toString())
  const current = Math.max(Number(running.appVersionCode) || 0, Number(running.appWgtVersionCode) || 0)
  const isMeant = !fields.platform || fields.platform === running.platform
  if (!updateMode || !isMeant || !(Number(versionCode) > current)) return null
  return {
    updateTitle: 'Vemo',
    updateContent: '',
    platform: '',
    versionNum: version,
    versionNo: String(versionCode),
    updateType: 2,
    updateMode,
    appMinVersionNo: 0,
    // Phones take the file itself as the package: it says which build they get.
    downloadUrl: '/version.json',
    fileName: `vemo-${version}.wgt`,
    fileSize: 0,
    fileHash: createHash('sha256').update(file).digest('hex'),
    ...fields,
  }
}
