import type { ImMessage } from '@contract/im'
import { expect, test } from 'vitest'
import { $timUtil } from './timUtil'

const message = (type: string, payload: object, more: object = {}) =>
  ({ type, payload, flow: 'in', from: 'ann', to: 'me', cloudCustomData: '', ...more }) as ImMessage
const dataOf = (given: ImMessage) => $timUtil.recieverMessageDeal(given).cloudCustomData
const below = (folder: string, ending: string) =>
  expect.stringMatching(new RegExp(`^_doc/chat/me/fileStorage/ann/${folder}/\\d+_\\d+\\.${ending}$`))

const picture = {
  imageFormat: 3,
  imageInfoArray: [
    { type: 0, imageUrl: '/full.png', width: 800, height: 600, size: 9 },
    { type: 1, imageUrl: '/small.png', width: 80, height: 60, size: 1 },
  ],
}
const film = { remoteVideoUrl: '/v.mp4', thumbUrl: '/v.jpg', thumbWidth: 640, thumbHeight: 360 }
/** A stranger who would like to write over the phone's own files. */
const evil = '_doc/sqliteDB/me_im.db'

test.each<[string, ImMessage, object | string]>([
  [
    'a picture',
    message('image', picture, { cloudCustomData: JSON.stringify({ imagePath: evil, thumbPath: evil }) }),
    {
      imagePath: below('image', 'png'),
      thumbPath: below('imagethumb', 'png'),
      remoteImagePath: '/full.png',
      remoteThumbPath: '/small.png',
      imageWidth: 800,
      thumbWidth: 80,
      size: 9,
    },
  ],
  [
    'a voice',
    message(
      'audio',
      { remoteAudioUrl: '/a.webm', size: 5, second: 3 },
      { cloudCustomData: JSON.stringify({ audioPath: evil, myListen: 1 }) },
    ),
    { audioPath: below('audio', 'webm'), remoteAudioPath: '/a.webm', second: 3, myListen: 0 },
  ],
  [
    'a film',
    message('video', film),
    {
      videoPath: below('video', 'mp4'),
      thumbPath: below('videothumb', 'jpg'),
      thumbWidth: 960,
      videoWidth: 640,
    },
  ],
  [
    'a card',
    message(
      'custom',
      { data: 'goods' },
      {
        cloudCustomData: JSON.stringify({
          customerMsgType: 'goods',
          mainImgUrl: '/g.jpg?x=1',
          cachePath: evil,
        }),
      },
    ),
    { mainImgUrl: '/g.jpg?x=1', cachePath: below('customer/goods/image', 'jpg') },
  ],
  ['a card that cannot be read', message('custom', { data: 'goods' }, { cloudCustomData: '{"a' }), ''],
])('%s that was received is kept where this phone says', (_, given, data) => {
  expect(dataOf(given)).toEqual(data && expect.objectContaining(data as object))
})

test('an own picture stays where it is, and learns its addresses', () => {
  const own = { imagePath: '_doc/chat/me/a.png', thumbPath: '_doc/chat/me/b.png', remoteImagePath: '' }
  const sent = message('image', picture, {
    flow: 'out',
    from: 'me',
    to: 'ann',
    cloudCustomData: JSON.stringify(own),
  })
  expect(dataOf(sent)).toMatchObject({ ...own, remoteImagePath: '/full.png' })
})

test('pinned conversations come first as they stand, then the newest', () => {
  const rows = [
    ['a', false, 1],
    ['b', true, 1],
    ['c', false, 3],
    ['d', true, 9],
  ] as const
  const list = rows.map(([name, isPinned, lastTime]) => ({ name, isPinned, lastMessage: { lastTime } }))
  expect(
    $timUtil
      .sortConversationList(list)
      .map(({ name }) => name)
      .join(''),
  ).toBe('bdca')
})

test.each([
  ['goods', '[商品消息]'],
  ['order', '[订单消息]'],
  ['quickOrder', '[商品交易消息]'],
  ['goodsPreselection', '预订单'],
])('the preview of a card of the kind %s is %s', (data, preview) => {
  const payload = { data, description: '', extension: '' }
  const last = { type: 'custom', payload, messageForShow: '预订单', isRevoked: false } as const
  expect($timUtil.getMessageForShow(last)).toBe(preview)
  expect($timUtil.getMessageForShow({ ...last, isRevoked: true })).toBe('撤回了一条消息')
})
