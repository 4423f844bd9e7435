import { answer, refused, sent } from '@/test-phone'
import type { AppPackage, AppVersion } from '@contract/app'
import { createHash } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { downloadFile, readFile } from '@/platform/files'
import { navigateTo } from '@/platform/pages/stack'
import { fetchNextBuild } from '@/platform/service-worker'
import { storage } from '@/platform/storage'
import { restart } from '@/platform/system'
import { toast } from '@/platform/toast'
import { installPackage, refusal } from './appPackage'
import { $appUpdate } from './appUpdate'

vi.mock('@/platform/pages/stack')
vi.mock('@/platform/toast')
vi.mock('@/platform/files')
vi.mock('@/platform/service-worker')
vi.mock('@/platform/system', async (original) => ({ ...(await original<object>()), restart: vi.fn() }))

/** The files of the phone, and what the server gives for a download. */
const files = new Map<string, string>()
let offered: string | undefined
const path = '_doc/cache/download/vemo.wgt'

const text = (changes: Partial<AppPackage> = {}) =>
  JSON.stringify({ appid: 'vemo', version: '1.1.0', versionCode: '110', ...changes })
const version = (updateMode: number, content = text()) =>
  ({
    updateMode,
    downloadUrl: '/files/vemo.wgt',
    fileName: '../../vemo.wgt',
    fileHash: createHash('sha256').update(content).digest('hex'),
  }) as AppVersion

beforeEach(() => {
  vi.clearAllMocks()
  files.clear()
  offered = text()
  vi.mocked(fetchNextBuild).mockResolvedValue(true)
  vi.mocked(readFile).mockImplementation(async (path) => {
    if (!files.has(path)) throw new Error('no such file')
    return new File([files.get(path)!], 'vemo.wgt')
  })
  vi.mocked(downloadFile).mockImplementation(async (_, path) => {
    if (offered !== undefined) files.set(path, offered)
    return offered !== undefined
  })
})

const seen = () => ({
  hasNew: storage.get('appHasNewVersion'),
  opened: vi.mocked(navigateTo).mock.calls.length,
  downloads: vi.mocked(downloadFile).mock.calls.length,
  restarts: vi.mocked(restart).mock.calls.length,
  toasts: vi.mocked(toast).mock.calls.flat(),
})
const nothing = { hasNew: false, opened: 0, downloads: 0, restarts: 0, toasts: [] as string[] }

test.each([
  ['nothing new', null, nothing],
  ['a refusal', refused, nothing],
  ['a silent update', version(3), { ...nothing, downloads: 1 }],
  ['a silent update with a restart', version(4), { ...nothing, downloads: 1, restarts: 1 }],
  ['an update to offer', version(5), { ...nothing, hasNew: true, opened: 1 }],
  ['a mode of the future', version(9), { ...nothing, hasNew: true, opened: 1 }],
])('%s', async (_, reply, expected) => {
  answer({ 'app/getAppVersionLast': reply })
  await $appUpdate.checkAppUpdate()
  expect(seen()).toEqual(expected)
})

test('who asks hears that there is nothing new; without an answer nothing changes', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await $appUpdate.checkAppUpdate()
  await $appUpdate.checkAppUpdate(true)
  expect(sent).toHaveLength(2)
  expect(seen()).toEqual({ ...nothing, hasNew: '' })
  answer({ 'app/getAppVersionLast': null })
  await $appUpdate.checkAppUpdate(true)
  expect(seen()).toEqual({ ...nothing, toasts: ['您已是最新版本!'] })
})

test('an update that was put off comes back at the next start, or when somebody asks', async () => {
  answer({ 'app/getAppVersionLast': version(7) })
  for (const asked of [false, false, true]) await $appUpdate.checkAppUpdate(asked)
  expect(seen()).toEqual({ ...nothing, hasNew: true, opened: 2 })
})

test('a package that is there is not fetched again, a damaged one is', async () => {
  files.set(path, text())
  await $appUpdate.downloadWgt(version(3))
  expect(downloadFile).not.toHaveBeenCalled()
  files.set(path, 'damaged')
  await $appUpdate.downloadWgt(version(3))
  expect(downloadFile).toHaveBeenCalledOnce()
  expect(seen().toasts).toEqual([])
})

test('a download is tried three times, five seconds apart, and given up in silence', async () => {
  vi.useFakeTimers()
  offered = undefined
  const done = $appUpdate.downloadWgt(version(4))
  await vi.advanceTimersByTimeAsync(9999)
  expect(downloadFile).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  await done
  expect(seen()).toEqual({ ...nothing, hasNew: '', downloads: 3 })
  vi.useRealTimers()
})

test.each([
  ['another content than announced', text(), version(4, 'other'), refusal.damaged],
  ['another app', text({ appid: 'other' }), undefined, refusal.otherApp],
  ['the running version', text({ versionCode: '100' }), undefined, refusal.notNewer],
  ['no version', text({ versionCode: undefined }), undefined, refusal.notNewer],
  ['an older version, longer as a text', text({ versionCode: '0099' }), undefined, refusal.notNewer],
])('a package with %s brings no new build', async (_, content, record, code) => {
  files.set(path, content)
  expect(await installPackage(path, record ?? version(4, content))).toBe(code)
  expect(fetchNextBuild).not.toHaveBeenCalled()
})

test('an update without a new build fails and does not restart the app', async () => {
  vi.mocked(fetchNextBuild).mockResolvedValue(false)
  await $appUpdate.downloadWgt(version(4))
  expect(seen()).toMatchObject({ restarts: 0, toasts: [`应用资源更新失败:${refusal.noBuild}`] })
})
