import { beforeEach, expect, test, vi } from 'vitest'
import '@/test-phone'
import { storage } from '@/platform/storage'
import { cache_file_util } from './fileCache'
import { removeFolder } from '@/platform/files/disk'

vi.mock('@/platform/files/disk', () => ({ removeFolder: vi.fn(async () => {}) }))

const day = 24 * 60 * 60 * 1000
beforeEach(() => vi.clearAllMocks())

test.each([
  ['never purged before', undefined, 1, true],
  ['14 days later', 14 * day, 1, false],
  ['exactly 15 days later', 15 * day, 1, true],
  ['asked by the person', 0, 2, true],
] as const)('%s', (_, passed, mode, purges) => {
  vi.setSystemTime(100 * day)
  if (passed === undefined) storage.remove('cacheAutoLastTime')
  else storage.set('cacheAutoLastTime', 100 * day - passed)
  cache_file_util.clearCahce(mode)
  expect(vi.mocked(removeFolder).mock.calls.flat()).toEqual(
    purges ? ['_doc/cache/', '_doc/chat/user_info/userlogo/'] : [],
  )
  expect(storage.get('cacheAutoLastTime') === 100 * day).toBe(purges)
})
