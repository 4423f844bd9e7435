import '@/test-phone'
import type { AppConfigData } from '@contract/app'
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'

const getPushClientId = vi.hoisted(() => vi.fn<() => Promise<string>>())
vi.mock('@/platform/system', () => ({
  build: {},
  getPushClientId,
  getSystemInfo: () => ({ platform: 'ios' }),
  getNetworkType: async () => 'none',
}))

/** The settings as a new start finds them. */
async function start() {
  vi.resetModules()
  return (await import('./appConfig')).appConfig
}

beforeEach(() => {
  getPushClientId.mockReset().mockResolvedValue('push-1')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

test('a stored record counts once its version is higher, and replaces only what it holds', async () => {
  const record: Partial<AppConfigData> = { configVersion: 1, apiDomain: 'https://api.test', imAppId: '7' }
  storage.set('appConfigData', record)
  const appConfig = await start()
  const builtIn = { ...appConfig }
  appConfig.initAppConfigData()
  expect(appConfig).toEqual(builtIn)
  storage.set('appConfigData', { ...record, configVersion: 2 })
  appConfig.initAppConfigData()
  expect(appConfig).toMatchObject({ apiDomain: 'https://api.test', platId: '100', imAppId: '7' })
})

test('an IM id of any reply is kept and wins', async () => {
  const appConfig = await start()
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, msg: '', data: { imAppId: '8' } }))
  await appConfig.checkAppConfig()
  appConfig.imAppId = '9'
  expect(appConfig.getImAppId()).toBe('8')
  expect(storage.get('appConfigData')).toBe('')
})

test('the device number is the push id, or after five more tries a random one', async () => {
  const appConfig = await start()
  await appConfig.setDeviceNo()
  expect(appConfig.getDeviceNo()).toBe('push-1')

  vi.useFakeTimers()
  for (const [failures, expected] of [
    [5, /^push-2$/],
    [6, /^[A-HJKMNP-TW-Za-fhijkmnprstwxyz0-9]{32}$/],
  ] as const) {
    getPushClientId.mockReset().mockResolvedValue('push-2')
    for (let n = 0; n < failures; n++) getPushClientId.mockRejectedValueOnce(new Error('no push service'))
    await appConfig.setDeviceNo()
    await vi.advanceTimersByTimeAsync(9900)
    expect(appConfig.getDeviceNo()).toBe(failures === 5 ? 'push-1' : 'push-2')
    await vi.advanceTimersByTimeAsync(5000)
    expect(appConfig.getDeviceNo()).toMatch(expected)
    expect(getPushClientId).toHaveBeenCalledTimes(6)
  }
  vi.useRealTimers()
})

test('the network counts as there until the phone says otherwise', async () => {
  const appConfig = await start()
  expect(appConfig.getAppNetworkState()).toBe(false)
  appConfig.setSystemInfo()
  expect(appConfig.getAppNetworkState()).toBe(true)
  await vi.waitFor(() => expect(appConfig.getAppNetworkState()).toBe(false))
})
