import { answer, refused, sent } from '@/test-phone'
import type { ActionEvent } from '@contract/action'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigateTo, redirectTo, switchTab } from '@/platform/pages/stack'
import { openBrowser } from '@/platform/system'
import { toast } from '@/platform/toast'
import { $actionEvent } from './actionEvent'
import { scan } from './scan'
import { share } from './share'
import { $token } from './token'

vi.mock('@/platform/pages/stack')
vi.mock('@/platform/toast')
vi.mock('@/platform/system', async (original) => ({ ...(await original<object>()), openBrowser: vi.fn() }))

/** Everything that can be seen of an action, in order. */
const seen: string[] = []
const watched = { navigateTo, redirectTo, switchTab, openBrowser, toast }
beforeEach(() => {
  seen.length = 0
  for (const [name, call] of Object.entries(watched))
    vi.mocked(call as (text: string) => void).mockImplementation((text) => void seen.push(`${name} ${text}`))
})

const event = (actionType: string, actionContent: string, skipOption?: Record<string, unknown>) =>
  ({ actionType, actionContent, skipOption }) as ActionEvent
const shop = { orgCode: 'A1', shopCode: 'S9' }

test.each<[ActionEvent, Record<string, string> | undefined, string[]]>([
  [event('navigateTo', '/pages/x/y'), shop, ['navigateTo /pages/x/y?orgCode=A1&shopCode=S9']],
  [event('redirectTo', '/pages/x/y?a=1'), shop, ['redirectTo /pages/x/y?a=1&orgCode=A1&shopCode=S9']],
  [event('switchTab', '/pages/x/y'), undefined, ['switchTab /pages/x/y']],
  [event('navigateTo', '/pages/x/y'), {}, ['navigateTo /pages/x/y?']],
  [event('navigateTo', '?x'), { name: '茶 & 酒' }, ['navigateTo ?x?name=%E8%8C%B6%20%26%20%E9%85%92']],
  [event('tips', '稍后开放'), shop, ['toast 稍后开放']],
  [event('jsGlobFunc', 'scan()'), undefined, []],
  [event('none', '无'), undefined, ['toast 结果:无']],
  [event('jsPageFunc', 'openShare()'), undefined, ['toast 结果:openShare()']],
  [event('browserTo', 'https://a.cn/'), undefined, ['openBrowser https://a.cn/']],
  [
    event('explorerTo', 'https://a.cn/?b=1', { showNavigationBar: true, allowPlus: false }),
    undefined,
    [expect.stringMatching(/explorer_page_navi\?url=https%3A%2F%2Fa.cn%2F%3Fb%3D1&allowPlus=false/)],
  ],
])('%j with %j', (given, params, expected) => {
  const before = JSON.stringify(given)
  $actionEvent.actionByParmas(given, params)
  expect(seen).toEqual(expected)
  expect(JSON.stringify(given)).toBe(before)
})

test('a web page that wants to know gets the token and the phone', () => {
  $token.setToken('t0', 1)
  $actionEvent.action(event('browserTo', 'https://a.cn/?b=1', { addTokenInfo: true }))
  const [, query] = seen[0]!.split('?')
  expect(query).toMatch(/^b=1&token=t0&platId=100&appVersion=/)
  expect([...new URLSearchParams(query).keys()].slice(5)).toEqual([
    'appWgtVersion',
    'appWgtVersionCode',
    'deviceNo',
  ])
})

test.each([
  ['https://vemo.cn/?qrcode=ABC', 'ABC'],
  ['https://vemo.cn/?a=1&qrcode=A&qrcode=B', 'A&qrcode=B'],
  ['https://vemo.cn/?QRCODE=ABC', 'https://vemo.cn/?QRCODE=ABC'],
  ['ABC', 'ABC'],
])('of the scanned text %s the server gets %s', async (text, qrcode) => {
  answer({ 'qrcode/recieveQrcode': event('tips', '欢迎') })
  await scan.recieveQrcode(text)
  answer({ 'qrcode/recieveQrcode': refused })
  await scan.recieveQrcode(text)
  expect(sent).toEqual(Array(2).fill(`qrcode/recieveQrcode - ${JSON.stringify({ qrcode })}`))
  expect(seen).toEqual(['toast 欢迎', `toast 二维码扫描结果:${qrcode}`])
})

test('an invitation holds for five hours', () => {
  const now = Date.now()
  vi.spyOn(Date, 'now').mockReturnValue(now)
  const fiveHours = 5 * 3600 * 1000
  scan.addOrg({ orgCode: 'A1', createTime: String(now - fiveHours - 999) })
  scan.addOrg({ orgCode: 'A1', createTime: now - fiveHours - 1000 })
  expect(seen).toEqual(['navigateTo /pages/open/org/join/join-apply?orgCode=A1', 'toast 二维码已过期'])
})

test('a shared card has a short title; going back is no failure, and a browser may know no sharing', async () => {
  const shared: (string | undefined)[] = []
  const goneBack = new DOMException('', 'AbortError')
  vi.stubGlobal('navigator', {
    canShare: () => true,
    share: async (data: ShareData) => Promise.reject(shared.push(data.title) && goneBack),
  })
  for (const length of [35, 36])
    share.wxShareMiniToChat('长'.repeat(length), '', '', '', 0, 'https://vemo.cn/')
  expect(shared).toEqual(['长'.repeat(35), `${'长'.repeat(35)}...`])
  vi.stubGlobal('navigator', {})
  share.wxShareMiniToChat('茶', '', '', '', 0, 'https://vemo.cn/')
  expect(seen).toEqual(['toast 当前浏览器不支持分享'])
})

test('a picture is shared as a file; one that cannot be fetched is told', async () => {
  vi.stubGlobal('location', new URL('http://vemo.test/pages/index/index'))
  const shared: string[] = []
  vi.stubGlobal('navigator', {
    canShare: () => true,
    share: async ({ files }: ShareData) => shared.push(...files!.map(({ name, type }) => `${name} ${type}`)),
  })
  const fetch = vi.spyOn(globalThis, 'fetch')
  fetch.mockResolvedValueOnce(new Response(new Blob(['x'], { type: 'image/png' })))
  await share.wxShareImgToChat('/files/app.png?v=2')
  fetch.mockRejectedValueOnce(new TypeError('offline'))
  await share.wxShareImgToChat('/files/app.png')
  expect(shared).toEqual(['app.png image/png'])
  expect(seen).toEqual(['toast 分享失败'])
})
