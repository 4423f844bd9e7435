import { expect, test } from 'vitest'
import { acceptedEntries, contactsIn } from './phone-book'

test.each([
  ['13800000002', '13800000002'],
  ['138 0000 0002', '13800000002'],
  ['\u00a0138\t0000 0002', '13800000002'],
  ['+8613800000002', undefined],
  ['138-0000-0002', undefined],
  ['(138)00000002', undefined],
  ['12800000002', undefined],
  ['1380000000', undefined],
])('of the number %j the server is told %j', (number, told) => {
  const entries = acceptedEntries([{ name: '周一鸣', numbers: ['0571-8800', number] }])
  expect(entries).toEqual(told ? [{ name: '周一鸣', numbers: [told] }] : [])
})

test('typed lines become contacts, with a name or without', () => {
  const typed = '周一鸣 13800000002\n王建国，138 0000 0004 13900000004\n\n13800000005\n李婷'
  expect(acceptedEntries(contactsIn(typed))).toEqual([
    { name: '周一鸣', numbers: ['13800000002'] },
    { name: '王建国', numbers: ['13800000004', '13900000004'] },
    { name: '13800000005', numbers: ['13800000005'] },
  ])
})
