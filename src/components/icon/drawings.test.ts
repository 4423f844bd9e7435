import { expect, test, vi } from 'vitest'
import { drawingOf } from './drawings'

test('draws what it has, fetches the rest once asked, and gives a placeholder for unknown names', async () => {
  expect(drawingOf('close')).not.toBe('')
  expect(drawingOf('cart')).toBe('')
  await vi.waitFor(() => expect(drawingOf('cart')).toContain('M'))

  const placeholder = drawingOf('no such icon')
  expect(placeholder).toContain('M')
  expect(drawingOf('constructor')).toBe(placeholder)
  expect(drawingOf('&#xe639;')).toBe(drawingOf('more'))
})
