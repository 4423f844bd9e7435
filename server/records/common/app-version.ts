import type { AppCalls, AppVersion } from '@contract/app'
import { collection } from '../../database'

export const appVersions = collection<AppVersion>('appVersion', 'versionNo')

/** The highest version above the running one; null when that is the newest. */
export function latestVersion(running: AppCalls['app/getAppVersionLast']['ask']) {
  const current = Math.max(Number(running.appVersionCode) || 0, Number(running.appWgtVersionCode) || 0)
  const newer = appVersions
    .all()
    .filter(({ platform, versionNo }) => (!platform || platform === running.platform) && +versionNo > current)
    .sort((a, b) => +b.versionNo - +a.versionNo)
  return newer[0] ?? null
}
