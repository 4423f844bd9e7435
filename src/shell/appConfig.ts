import type { AppConfigData } from '@contract/app'
import { storage } from '@/platform/storage'
import { build, getNetworkType, getPushClientId, getSystemInfo, type SystemInfo } from '@/platform/system'
import { $http } from './http'
import { server } from './post'

const deviceLetters = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz0123456789'

/** 32 letters and digits, each drawn with equal chance. */
function randomDeviceNo() {
  const limit = 256 - (256 % deviceLetters.length)
  let made = ''
  while (made.length < 32) {
    const byte = crypto.getRandomValues(new Uint8Array(1))[0]!
    if (byte < limit) made += deviceLetters[byte % deviceLetters.length]
  }
  return made
}

async function storeClientId() {
  const id = await getPushClientId().catch((error) => console.warn('no push client id', error))
  if (id) storage.set('deviceNo', id)
  return !!id
}

async function setDeviceNo() {
  if (await storeClientId()) return
  let tries = 0
  const timer = setInterval(async () => {
    const last = ++tries === 5
    if (last) clearInterval(timer)
    if (await storeClientId()) return clearInterval(timer)
    if (!last) return
    console.warn('未获取到设备标识ID')
    storage.set('deviceNo', randomDeviceNo())
  }, 2000)
}

/** The settings of the app: built in, and replaced by the server's record once its version is higher. */
export const appConfig = {
  get apiDomain() {
    return server.address
  },
  /** The product's web site, which has the help pages. */
  webSite: import.meta.env.VITE_WEB_SITE ?? location.origin,
  platId: '100',
  wxAppId: 'vemo-test',
  imAppId: '1400000000',
  /** Hours after which a missing picture, voice or film of a chat can no longer be fetched. */
  imImageExpireTime: 168,
  configVersion: 1,
  systemInfo: {} as Partial<SystemInfo>,
  appVersionInfo: {
    appid: build.appid,
    appVersion: build.version,
    appVersionCode: build.versionCode,
    appWgtVersion: '',
    appWgtVersionCode: '',
  },

  async checkAppConfig() {
    try {
      const { data: reply } = await $http.request({ url: 'vemo/api/app/v1/app/getAppConfig' })
      const data = reply.data as AppConfigData | null
      if (reply.code === 1) {
        storage.set('appConfigData', data)
        appConfig.initAppConfigData()
      }
      if (data?.imAppId) storage.set('imAppId', data.imAppId)
    } catch {
      // the app runs on the settings it has
    }
  },
  initAppConfigData() {
    const stored = storage.get<AppConfigData>('appConfigData')
    if (!stored || !(stored.configVersion > appConfig.configVersion)) return
    appConfig.configVersion = stored.configVersion
    server.address = stored.apiDomain || server.address
    appConfig.platId = stored.platId || appConfig.platId
    appConfig.wxAppId = stored.wxAppId || appConfig.wxAppId
    appConfig.imAppId = stored.imAppId || appConfig.imAppId
  },

  getPlatId: () => appConfig.platId,
  getImAppId: () => storage.get<string>('imAppId') || appConfig.imAppId,

  setSystemInfo() {
    setDeviceNo()
    appConfig.systemInfo = getSystemInfo()
    storage.set('systemInfo', appConfig.systemInfo)
    appConfig.setAppNetworkState(true)
    getNetworkType().then((type) => appConfig.setAppNetworkState(!!type && type !== 'none'))
  },
  getPhoneBrand: () => appConfig.systemInfo.brand,
  getPhoneModel: () => appConfig.systemInfo.model,
  getSysPlatform: () => appConfig.systemInfo.platform,

  setDeviceNo,
  getDeviceNo: () => storage.get<string>('deviceNo'),

  async setWgtVersion() {
    Object.assign(appConfig.appVersionInfo, {
      appWgtVersion: build.version,
      appWgtVersionCode: build.versionCode,
    })
    storage.set('appVersionInfo', appConfig.appVersionInfo)
    return 'suc'
  },

  setAppShow: (shown: boolean) => storage.set('appShow', shown),
  getAppShow: () => storage.get<boolean>('appShow'),
  setAppNetworkState: (connected: boolean) => storage.set('appNetworkState', connected),
  getAppNetworkState() {
    const stored = storage.get<boolean | 'none'>('appNetworkState')
    return stored !== 'none' && !!stored
  },
}
