import '@/test-phone'
import { expect, test } from 'vitest'
import { shownToast } from '@/platform/toast'
import { attempt, refuse } from './useSend'

test('what was said of a failure stays while the dialog that led to it ends, and goes once something works', async () => {
  await attempt(attempt(Promise.reject(refuse('名称太长'))))
  expect(shownToast.value?.title).toBe('名称太长')
  await attempt(Promise.resolve())
  expect(shownToast.value).toBeUndefined()
})
