import '@/test-phone'
import { failing } from '@/test-database'
import { expect, test, vi } from 'vitest'
import type { ChatMessage } from '@/store/chatRecords'
import { $timDb } from './database/timDb'
import { $timFile } from './timFile'

const own = 'me'

test('what needs no fetching is forgotten, and ends on a full disk, too', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const message = { ID: 'a', type: 'text', payload: { text: 'a' }, conversationID: 'C2Cann' } as ChatMessage
  await $timDb.addMessages(own, [message], [message])
  failing.add('delete from im_missing')
  await $timFile.fetchFiles(own)
  failing.clear()
  expect(await $timDb.getMissing(own, 9)).toHaveLength(1)
  await $timFile.fetchFiles(own)
  expect(await $timDb.getMissing(own, 9)).toEqual([])
})
