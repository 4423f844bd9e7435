import '@/test-phone'
import { expect, test } from 'vitest'
import { cacheFilePath } from './pictureCache'

test('the copy of a picture keeps its name and has a place of its own', () => {
  const path = cacheFilePath('https://a.test/f/p1.png?v=2')
  expect(path).toMatch(/^_doc\/cache\/img\/default\/\w+-p1\.png\?v=2$/)
  expect(cacheFilePath('https://b.test/f/p1.png?v=2')).not.toBe(path)
  expect(cacheFilePath('https://a.test/p1.png', '/shop/')).toMatch(/^_doc\/cache\/img\/shop\/\w+-p1\.png$/)
  expect(cacheFilePath('https://a.test/p1.png', '', '_doc/x/')).toMatch(/^_doc\/x\/\w+-p1\.png$/)
})
