export interface AppConfigData {
  configVersion: number
  apiDomain?: string
  platId?: string
  wxAppId?: string
  imAppId?: string
}

export interface AppCalls {
  'app/getAppConfig': { ask: Record<never, never>; data: AppConfigData }
}
