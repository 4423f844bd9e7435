import { expect, test } from 'vitest'
import { addPictures, existingPicture, pickFault, removePicture, swapPictures } from './pictureList'

const megabyte = 1024 * 1024
const rules = { fileTypes: ['jpg', 'png'], maxSize: 10 }
const one = { containerId: 'upimg', single: true }
const stored = (path: string) => existingPicture({ path, resourceId: path })
const shape = (list: { path: string; type: string }[]) => list.map(({ path, type }) => `${path} ${type}`)

test.each([
  [
    'a fine pick',
    [
      ['a.JPG', 1],
      ['b.png', 10 * megabyte],
    ],
    undefined,
  ],
  ['one of a wrong type', [['a.jpeg', 1]], '文件格式不正确!'],
  [
    'the second of a wrong type',
    [
      ['a.jpg', 1],
      ['b.gif', 1],
    ],
    '第2个文件格式不正确!',
  ],
  ['one too large', [['a.jpg', 10 * megabyte + 1]], '请上传10M以内的文件'],
  [
    'the second too large',
    [
      ['a.jpg', 1],
      ['b.jpg', 11 * megabyte],
    ],
    '第2个文件太大,请上传10M以内的文件!',
  ],
] as [string, [string, number][], string | undefined][])('%s', (_, files, fault) => {
  expect(
    pickFault(
      files.map(([path, size]) => ({ path, size })),
      rules,
    ),
  ).toBe(fault)
})

test('new pictures are named after their list and follow the others', () => {
  const { list, added } = addPictures([stored('a')], ['b', 'c'], { ...one, single: false })
  expect(shape(list)).toEqual(['a normal', 'b add', 'c add'])
  expect(added.map(({ rank }) => rank)).toEqual([1, 2])
  expect(added[0]).toMatchObject({
    uri: 'b',
    resourceId: '',
    name: expect.stringMatching(/^upimg_image_\d{1,7}$/),
  })
})

test('where one picture fits, a new one replaces the shown one and keeps what was removed', () => {
  const { list } = removePicture([stored('old')], 0)
  const first = addPictures(list, ['new'], one).list
  expect(shape(first)).toEqual(['old delete', 'new add'])
  expect(shape(addPictures(first, ['newer'], one).list)).toEqual(['old delete', 'newer add'])
})

test('removing forgets a new picture and marks one that the server has', () => {
  const { list } = addPictures([stored('a')], ['b'], { ...one, single: false })
  expect(shape(removePicture(list, 0).list)).toEqual(['a delete', 'b add'])
  expect(shape(removePicture(list, 1).list)).toEqual(['a normal'])
})

test('a dragged picture changes places with the one it is dropped on', () => {
  const swapped = swapPictures(['0', '1', '2', '3'].map(stored), 0, 3)
  expect(swapped.map(({ path }) => path)).toEqual(['3', '1', '2', '0'])
})
