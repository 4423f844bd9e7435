/** How much of a picture is looked at. Phones and cameras write the size far before that, behind a small preview. */
export const headerLength = 1024 * 1024

/** What stands where a JPEG tells its size; C4, C8 and CC are tables. */
const isFrame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)

function jpegPixels(start: Buffer) {
  let place = 2
  while (start[place] === 0xff) {
    while (start[place + 1] === 0xff) place++
    if (isFrame(start[place + 1]!)) return start.readUInt16BE(place + 5) * start.readUInt16BE(place + 7)
    place += 2 + start.readUInt16BE(place + 2)
  }
}

function webpPixels(start: Buffer) {
  const kind = start.toString('latin1', 12, 16)
  if (kind === 'VP8 ') return (start.readUInt16LE(26) & 0x3fff) * (start.readUInt16LE(28) & 0x3fff)
  const bits = start.readUInt32LE(21)
  if (kind === 'VP8L') return ((bits & 0x3fff) + 1) * (((bits >> 14) & 0x3fff) + 1)
  if (kind === 'VP8X') return (start.readUIntLE(24, 3) + 1) * (start.readUIntLE(27, 3) + 1)
}

/** Each part of the picture has a box with its size, and so has the whole. */
function avifPixels(start: Buffer) {
  let largest: number | undefined
  for (let place = start.indexOf('ispe'); place > 0; place = start.indexOf('ispe', place + 4))
    largest = Math.max(largest ?? 0, start.readUInt32BE(place + 8) * start.readUInt32BE(place + 12))
  return largest
}

const readers: Record<string, (start: Buffer) => number | undefined> = {
  jpg: jpegPixels,
  png: (start) => start.readUInt32BE(16) * start.readUInt32BE(20),
  gif: (start) => start.readUInt16LE(6) * start.readUInt16LE(8),
  webp: webpPixels,
  avif: avifPixels,
}

export const isPicture = (type: string) => type in readers

/** How many pixels a picture has, by its first bytes; undefined where they don't tell. */
export function pixelsOf(type: string, start: Buffer) {
  try {
    return readers[type]!(start)
  } catch {
    // It ends before it tells.
  }
}
