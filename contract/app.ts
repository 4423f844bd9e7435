import type { Nothing } from './calls'

export interface AppConfigData {
  configVersion: number
  apiDomain?: string
  platId?: string
  wxAppId?: string
  imAppId?: string
}

/** How an update is applied: 3 and 4 silently, 2, 6 and 8 by force, 7 and 8 from a download page. */
export type UpdateMode = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8

export interface AppVersion {
  updateTitle: string
  /** Line feeds separate the lines. */
  updateContent: string
  platform: string
  versionNum: string
  /** The version code, higher for every version. */
  versionNo: string
  /** 1 a new app version, 2 a resource update. */
  updateType: 1 | 2
  updateMode: UpdateMode
  appMinVersionNo: number
  downloadUrl: string
  fileName: string
  /** In MB. */
  fileSize: number
  /** The SHA-256 of the package in hexadecimal digits; any other package must not be installed. */
  fileHash: string
}

/** The content of an update's package. */
export interface AppPackage {
  appid: string
  version: string
  versionCode: string
}

/** Whom people turn to for help with the platform itself. */
export interface PlatCustomerService {
  customerServiceIm: string
  customerServicePhone: string
}

export interface AppCalls {
  'app/getAppConfig': { ask: Nothing; data: AppConfigData }
  'app/getAppVersionLast': {
    ask: {
      platform: string
      appVersion: string
      appVersionCode: string
      appWgtVersion: string
      appWgtVersionCode: string
    }
    data: AppVersion | null
  }
  'app/getPlatCustomerService': { ask: Nothing; data: PlatCustomerService }
}
