import '@/test-phone'
import { expect, test, vi } from 'vitest'
import { shownToast } from '@/platform/toast'
import { share } from './share'

test('a picture is shared as a file; a page in its place, or nothing, is not', async () => {
  const shared: File[] = []
  vi.stubGlobal('navigator', {
    canShare: () => true,
    share: async ({ files }: ShareData) => void shared.push(...files!),
  })
  vi.stubGlobal('fetch', async (address: string) => {
    const [type, status] = address.endsWith('page.png') ? ['text/html', 200] : ['image/png', 200]
    return new Response('...', {
      headers: { 'content-type': type! },
      status: address.includes('gone') ? 404 : +status!,
    })
  })
  for (const name of ['page.png', 'gone.png']) {
    shownToast.value = undefined
    await share.wxShareImgToChat(`http://vemo.test/${name}`)
    expect([name, shared, shownToast.value]).toEqual([
      name,
      [],
      expect.objectContaining({ title: '分享失败' }),
    ])
  }
  await share.wxShareImgToChat('http://vemo.test/app.png?v=1')
  expect(shared.map(({ name, type }) => [name, type])).toEqual([['app.png', 'image/png']])
})
