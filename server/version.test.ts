import { createHash } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { readVersion } from './client'
import { latestVersion } from './version'

vi.mock('./client')

const served = (fields: object) => {
  const file = Buffer.from(JSON.stringify({ appid: 'vemo', version: '1.1.0', versionCode: 110, ...fields }))
  vi.mocked(readVersion).mockReturnValue(file)
  return createHash('sha256').update(file).digest('hex')
}
const offered = (code: string, platform = 'android') =>
  latestVersion({
    platform,
    appVersion: '',
    appVersionCode: code,
    appWgtVersion: '',
    appWgtVersionCode: code,
  })

test('the served build is offered to phones with an older one, as its file says', () => {
  const fileHash = served({ updateMode: 6, updateContent: '更快' })
  expect(offered('100')).toMatchObject({
    versionNum: '1.1.0',
    versionNo: '110',
    updateMode: 6,
    updateContent: '更快',
    downloadUrl: '/version.json',
    fileHash,
  })
  expect([offered('110'), offered('1000')]).toEqual([null, null])
  served({ updateMode: 7, platform: 'ios', downloadUrl: 'https://pages.test/app' })
  expect(offered('100')).toBeNull()
  expect(offered('100', 'ios')?.downloadUrl).toBe('https://pages.test/app')
  served({ updateMode: 0 })
  expect(offered('100')).toBeNull()
})
