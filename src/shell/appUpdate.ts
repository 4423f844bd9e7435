import type { AppVersion } from '@contract/app'
import { offerRestart } from '@/platform/outdated'
import { navigateTo } from '@/platform/pages/stack'
import { storage } from '@/platform/storage'
import { restart } from '@/platform/system'
import { toast } from '@/platform/toast'
import { appConfig } from './appConfig'
import { downloadPackage, installPackage, isDownloaded, packagePath } from './appPackage'
import { replyTo } from './http'

// A newer build comes by itself. A version record at the server only says whether people are asked, or made, to start anew.

const upgradePage = '/pages/components/version-upgrade/version-upgrade'

const askForVersion = () => {
  const { appVersion, appVersionCode, appWgtVersion, appWgtVersionCode } = appConfig.appVersionInfo
  const platform = appConfig.getSysPlatform() ?? ''
  return replyTo('app/getAppVersionLast', {
    platform,
    appVersion,
    appVersionCode,
    appWgtVersion,
    appWgtVersionCode,
  })
}

/** Installs a downloaded package without asking the person. */
async function installWgt(path: string, record: AppVersion) {
  const code = await installPackage(path, record)
  if (code) toast(`应用资源更新失败:${code}`)
  else if (record.updateMode === 4) restart()
}

/** Downloads and installs in the background. */
async function downloadWgt(record: AppVersion) {
  if ((await isDownloaded(record)) || (await downloadPackage(record)))
    await installWgt(packagePath(record), record)
}

/** What was offered last in this run. The person may have put it off. */
let offered = ''

async function offer(record: AppVersion, again: boolean) {
  const before = offered
  offered = JSON.stringify(record)
  if (again || offered !== before) await navigateTo(upgradePage, record)
}

/**
 * Looks for a newer version and applies it as the server says. With `showLatest` the person has asked, and hears that there is
 * none; a newer build that nobody is to be told of is offered, too.
 */
async function checkAppUpdate(showLatest = false) {
  const reply = await askForVersion().catch((error) => console.warn('could not ask for a new version', error))
  if (!reply) return
  const record = reply.code === 1 ? reply.data : null
  const silent = record?.updateMode === 3 || record?.updateMode === 4
  storage.set('appHasNewVersion', !!record && !silent)
  if (silent) await downloadWgt(record)
  else if (record) return offer(record, showLatest)
  if (showLatest && !(await offerRestart())) toast('您已是最新版本!')
}

export const $appUpdate = { checkAppUpdate, downloadWgt, installWgt }
