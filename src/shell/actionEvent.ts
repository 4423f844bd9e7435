import type { ActionEvent } from '@contract/action'
import { withQuery } from '@rules/addresses'
import { navigateTo, redirectTo, switchTab } from '@/platform/pages/stack'
import { openBrowser } from '@/platform/system'
import { toast } from '@/platform/toast'
import { appConfig } from './appConfig'
import { explorerTo } from './pages'
import { $token } from './token'

/** Tells a web page who comes, on which phone. */
function withTokenInfo(url: string) {
  const { appVersion, appVersionCode, appWgtVersion, appWgtVersionCode } = appConfig.appVersionInfo
  return withQuery(url, {
    token: $token.getToken(),
    platId: appConfig.getPlatId(),
    appVersion,
    appVersionCode,
    appWgtVersion,
    appWgtVersionCode,
    deviceNo: appConfig.getDeviceNo(),
    phoneBrand: appConfig.getPhoneBrand(),
    phoneModel: appConfig.getPhoneModel(),
    sysPlatform: appConfig.getSysPlatform(),
  })
}

/** Does what a tap, a scanned code, a push or a command of the server asks for. */
function action({ actionType, actionContent, skipOption }: ActionEvent) {
  switch (actionType) {
    case 'navigateTo':
      return void navigateTo(actionContent)
    case 'redirectTo':
      return void redirectTo(actionContent)
    case 'switchTab':
      return void switchTab(actionContent)
    case 'explorerTo':
      return void explorerTo({ ...skipOption, url: actionContent })
    case 'browserTo':
      return openBrowser(skipOption?.addTokenInfo ? withTokenInfo(actionContent) : actionContent)
    case 'tips':
      return toast(actionContent)
    case 'jsGlobFunc':
      return
    default:
      toast(`结果:${actionContent}`)
  }
}

export const $actionEvent = {
  action,
  /** Adds parameters to the page or address that the event opens. */
  actionByParmas(event: ActionEvent, params?: Record<string, string> | null | '') {
    if (!params || event.actionType === 'tips') return action(event)
    action({ ...event, actionContent: withQuery(event.actionContent, params) })
  },
}
