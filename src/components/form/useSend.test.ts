import '@/test-phone'
import { expect, test, vi } from 'vitest'
import { shownToast } from '@/platform/toast'
import { CallFailure } from '@/shell/post'
import { attempt, refuse, useToggle } from './useSend'

test('what was said of a failure stays while the dialog that led to it ends, and goes once something works', async () => {
  await attempt(attempt(Promise.reject(refuse('名称太长'))))
  expect(shownToast.value?.title).toBe('名称太长')
  await attempt(Promise.resolve())
  expect(shownToast.value).toBeUndefined()
})

test('who taps again because no answer came gets what they wanted, not the opposite of it', async () => {
  vi.useFakeTimers()
  let isOn = true
  let isLost = true
  const { send } = useToggle(
    () => isOn,
    async (on) => {
      isOn = on
      if (isLost) throw new CallFailure()
    },
  )
  await send()
  await send()
  expect(isOn).toBe(false)
  // Later the button is read anew.
  vi.advanceTimersByTime(60_000)
  await send()
  expect(isOn).toBe(true)
  isLost = false
  for (const expected of [true, false]) {
    await send()
    expect(isOn).toBe(expected)
  }
  vi.useRealTimers()
})
