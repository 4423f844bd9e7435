import '@/test-phone'
import { outdated } from '@contract/calls'
import { expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { CallFailure } from '@/shell/post'
import { useDialogDraft, useRecordDraft } from './useDraft'
import { refuse } from './useSend'

const page = vi.hoisted(() => ({ asks: (): boolean => false }))
vi.mock('./useLeaveQuestion', () => ({
  useLeaveQuestion: (isFilled: () => boolean) => (page.asks = isFilled),
}))

interface Shop {
  seen: string
  name: string
  city: string
  promises: Record<string, boolean>
  place: { street: string; house: string }
  pictures: string[]
}

/**
 * A form on one phone, over a record that a colleague changes on another one, who is heard of late. The server keeps pictures
 * under names of its own, and knows again what it has made.
 */
function phone() {
  let stored: Shop = {
    seen: '0',
    name: '茶铺',
    city: '杭州',
    promises: { refund: true, genuine: false },
    place: { street: '龙井路', house: '1号' },
    pictures: ['/files/1'],
  }
  const put = (fields: Partial<Shop>) =>
    (stored = { ...stored, ...fields, seen: String(Number(stored.seen) + 1) })
  const record = shallowRef(stored)
  const reloadData = async () => void (record.value = stored)
  const { draft, save } = useRecordDraft(
    { record, failure: ref(''), reloadData } as unknown as RecordSource<Shop>,
    ({ seen: _, ...shop }) => shop,
    (field) => ({ name: '店名', city: '城市', place: '地址' })[field],
  )
  const made = new Set<string>()
  /** Without a way there and back the phone hears nothing. */
  const tap = (way: 'there' | 'nowhere' | 'back' = 'back') =>
    save(async (form, { seen }) => {
      const request = JSON.stringify([form, seen])
      if (way === 'nowhere') throw new CallFailure()
      if (!made.has(request)) {
        if (seen !== stored.seen) throw new CallFailure('内容刚刚有变动', outdated)
        if (!form.name) throw refuse('请填写店名')
        put({ ...form, pictures: form.pictures.map((path) => path.replace('blob:', '/files/')) })
        made.add(request)
      }
      if (way === 'there') throw new CallFailure()
    })
  return { draft, reloadData, colleague: put, save, tap, stored: () => stored }
}

test('what a colleague changes meanwhile stays, whether the phone has heard of it or not', async () => {
  const { draft, colleague, reloadData, tap, stored } = phone()
  expect(page.asks()).toBe(false)
  draft.value.name = '龙井山居'
  draft.value.promises.genuine = true
  colleague({ city: '宁波' })
  await reloadData()
  expect(draft.value).toMatchObject({ name: '龙井山居', city: '宁波' })
  expect(page.asks()).toBe(true)
  colleague({ promises: { refund: false, genuine: false } })
  await tap()
  expect(stored()).toMatchObject({
    name: '龙井山居',
    city: '宁波',
    promises: { refund: false, genuine: true },
  })
  expect(page.asks()).toBe(false)
})

test('where both have changed the same, the person is told once, and keeps what was typed', async () => {
  const { draft, colleague, tap, stored } = phone()
  draft.value.name = '龙井山居'
  colleague({ name: '西湖茶铺' })
  await expect(tap()).rejects.toThrow('店名已被改为“西湖茶铺”')
  expect([draft.value.name, stored().name]).toEqual(['龙井山居', '西湖茶铺'])
  // A keyboard adds a blank to the word that it completes.
  draft.value.name += ' '
  await tap()
  expect([stored().name, page.asks()]).toEqual(['龙井山居', false])
  // Saved as it is, it follows again.
  colleague({ name: '茶铺' })
  draft.value.city = '宁波'
  await tap()
  expect(stored()).toMatchObject({ name: '茶铺', city: '宁波' })
})

test('of an address that two have changed, neither gets one half', async () => {
  const { draft, colleague, tap, stored } = phone()
  draft.value.place.house = '2号'
  colleague({ place: { street: '北山街', house: '80号' } })
  await expect(tap()).rejects.toThrow('地址已被修改')
  expect(stored().place).toEqual({ street: '北山街', house: '80号' })
  expect(draft.value.place).toEqual({ street: '龙井路', house: '2号' })
})

test.each([
  ['adds to a list', ['1', '2', '3', 'mine'], ['3', '2', '1', 'theirs', 'mine']],
  ['takes out of it', ['1', '3'], ['3', '1', 'theirs']],
  ['moves something in it', ['2', '1', '3'], ['2', '1', '3', 'theirs']],
])('who %s leaves alone what else a colleague does with it', async (_, mine, both) => {
  const { draft, colleague, reloadData, tap, stored } = phone()
  colleague({ pictures: ['1', '2', '3'] })
  await reloadData()
  draft.value.pictures = mine
  colleague({ pictures: ['3', '2', '1', 'theirs'] })
  await tap()
  expect(stored().pictures).toEqual(both)
})

test('what the server refuses for another reason is told, and not sent again', async () => {
  const { draft, tap } = phone()
  draft.value.name = ''
  await expect(tap()).rejects.toThrow('请填写店名')
  expect(page.asks()).toBe(true)
})

test('who has typed something wrong hears of it at once, and not only when the record is read anew', async () => {
  const { draft, colleague, save } = phone()
  colleague({ city: '宁波' })
  await expect(save(() => Promise.reject(refuse('价格有误')))).rejects.toThrow('价格有误')
  expect(draft.value.city).toBe('杭州')
})

test.each([
  ['there', 'nowhere'],
  ['nowhere', 'there'],
  ['there', 'there'],
  ['nowhere', 'nowhere'],
] as const)('two saves that get %s and %s count once, and are no change by others', async (...ways) => {
  const { draft, colleague, reloadData, tap, stored } = phone()
  draft.value.pictures.push('blob:2')
  for (const [index, way] of ways.entries()) {
    draft.value.name = `茶铺 ${index}`
    await expect(tap(way)).rejects.toThrow('no answer')
    await reloadData()
    expect([draft.value.pictures, page.asks()]).toEqual([['/files/1', 'blob:2'], true])
  }
  colleague({ city: '宁波' })
  draft.value.name = '龙井山居'
  await tap()
  expect(stored()).toMatchObject({ name: '龙井山居', city: '宁波', pictures: ['/files/1', '/files/2'] })
  await reloadData()
  expect([draft.value.pictures, page.asks()]).toEqual([['/files/1', '/files/2'], false])
})

test('while a save is on its way, Back asks about nothing', async () => {
  const { draft, save } = phone()
  draft.value.city = '宁波'
  expect(page.asks()).toBe(true)
  await save(async () => expect(page.asks()).toBe(false))
})

test('in a dialog, too, a save that had no answer is no change by others, however late it is heard of', async () => {
  const price = ref('100')
  const sent: string[] = []
  const { draft, send } = useDialogDraft(
    ref(true),
    () => ({ price: price.value }),
    () => '价格',
    async (form) => {
      if (sent.push(form.price) === 1) throw new CallFailure()
    },
  )
  draft.value.price = '90'
  await send()
  draft.value.price = '95'
  price.value = '90'
  await send()
  expect(sent).toEqual(['90', '95'])
})
