import '@/test-phone'
import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { useRecordDraft } from './useDraft'
import { refuse } from './useSend'

interface Shop {
  name: string
  city: string
  promises: Record<string, boolean>
}

/** A form on one phone, over a record that a colleague changes on another one, who is heard of late. */
function phone() {
  let stored: Shop = { name: '茶铺', city: '杭州', promises: { refund: true, genuine: false } }
  const record = shallowRef(stored)
  const reloadData = async () => void (record.value = stored)
  const { draft, save } = useRecordDraft(
    { record, reloadData } as unknown as RecordSource<Shop>,
    (shop) => shop,
    (field) => ({ name: '店名', city: '城市' })[field],
  )
  return {
    draft,
    reloadData,
    colleague: (fields: Partial<Shop>) => (stored = { ...stored, ...fields }),
    tap: () =>
      save(async (form, seen) => {
        if (seen !== stored) throw refuse('内容刚刚有变动')
        stored = form
      }),
    stored: () => stored,
  }
}

test('what a colleague changes meanwhile stays, whether the phone has heard of it or not', async () => {
  const { draft, colleague, reloadData, tap, stored } = phone()
  draft.value.name = '龙井山居'
  draft.value.promises.genuine = true
  colleague({ city: '宁波' })
  await reloadData()
  expect(draft.value).toMatchObject({ name: '龙井山居', city: '宁波' })
  colleague({ promises: { refund: false, genuine: false } })
  await tap()
  expect(stored()).toEqual({
    name: '龙井山居',
    city: '宁波',
    promises: { refund: false, genuine: true },
  })
})

test('where both have changed the same, the person is told once, and keeps what was typed', async () => {
  const { draft, colleague, tap, stored } = phone()
  draft.value.name = '龙井山居'
  colleague({ name: '西湖茶铺' })
  await expect(tap()).rejects.toThrow('店名现在是“西湖茶铺”')
  expect([draft.value.name, stored().name]).toEqual(['龙井山居', '西湖茶铺'])
  await tap()
  expect(stored().name).toBe('龙井山居')
  // Saved as it is, it follows again.
  colleague({ name: '茶铺' })
  draft.value.city = '宁波'
  await tap()
  expect(stored()).toMatchObject({ name: '茶铺', city: '宁波' })
})
