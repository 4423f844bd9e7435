import '@/test-phone'
import { assetUrl } from '@/platform/assets'
import { expect, test, vi } from 'vitest'
import { server } from '@/shell/post'
import { cacheFilePath, fetchPicture } from './pictureCache'

test('the copy of a picture keeps its name and has a place of its own', () => {
  const path = cacheFilePath('https://a.test/f/p1.png?v=2')
  expect(path).toMatch(/^_doc\/cache\/img\/default\/\w+-p1\.png\?v=2$/)
  expect(cacheFilePath('https://b.test/f/p1.png?v=2')).not.toBe(path)
  expect(cacheFilePath('https://a.test/p1.png', '/shop/')).toMatch(/^_doc\/cache\/img\/shop\/\w+-p1\.png$/)
  expect(cacheFilePath('https://a.test/p1.png', '', '_doc/x/')).toMatch(/^_doc\/x\/\w+-p1\.png$/)
})

test('no picture is fetched from elsewhere', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const asked = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 404 }))
  const foreign = ['https://a.test/p.png', '//a.test/p.png', 'http://a.test:1', 'https://', '/files/film.mp4']
  for (const address of foreign) expect(await fetchPicture(address, `_doc/${address}`)).toBe(false)
  expect(asked).not.toHaveBeenCalled()
  expect(assetUrl('//a.test/p.png')).toBe('/a.test/p.png')
  await fetchPicture('/files/p.png', '_doc/p.png')
  expect(asked.mock.calls[0]![0]).toBe(`${server.address}/files/p.png`)
})
