import { expect, test } from 'vitest'
import { pixelsOf } from './picture-size'

const bytes = (...parts: (string | number[] | Buffer)[]) =>
  Buffer.concat(parts.map((part) => Buffer.from(part as string, 'latin1')))

/** 300 x 200, as its bytes stand in either order. */
const big = { width: [1, 44], height: [0, 200] }
const little = { width: [44, 1], height: [200, 0] }
const preview = bytes([0xff, 0xe1, 0, 12], [0xff, 0xc0, 0, 17, 8, 0, 1, 0, 1, 0])
const chunk = (kind: string) => bytes('RIFF....WEBP', kind, '....')
const box = (width: number[], height: number[]) =>
  bytes([0, 0, 0, 20], 'ispe', [0, 0, 0, 0, 0, 0], width, [0, 0], height)

test.each([
  ['png', bytes('\x89PNG\r\n\x1a\n....IHDR', [0, 0], big.width, [0, 0], big.height)],
  ['bmp', bytes('BM', Array(16).fill(0), little.width, [0, 0], [0x38, 0xff, 0xff, 0xff])],
  ['gif', bytes('GIF89a', little.width, little.height)],
  ['webp', bytes(chunk('VP8 '), [0, 0, 0, 0x9d, 1, 0x2a], little.width, little.height)],
  ['webp', bytes(chunk('VP8L'), [0x2f, 0x2b, 0xc1, 0x31, 0])],
  ['webp', bytes(chunk('VP8X'), [0, 0, 0, 0], [43, 1, 0], [199, 0, 0])],
  ['avif', bytes('....ftypavif', box([0, 9], [0, 9]), box(big.width, big.height))],
  // The size stands behind a preview with one of its own, bytes that say nothing and a filled-up mark.
  ['jpg', bytes([0xff, 0xd8], preview, 'junk', [0xff, 0xff, 0xc2, 0, 17, 8], big.height, big.width, 'more')],
])('the size of a picture is read from its first bytes: %s', (type, picture) => {
  expect(pixelsOf(type, picture)).toBe(60_000)
  expect(pixelsOf(type, picture.subarray(0, 8))).toBeUndefined()
})
