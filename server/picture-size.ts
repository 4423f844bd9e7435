/** How much of a picture is looked at. Before its size phones write previews, and how far all things were away. */
export const headerLength = 8 * 1024 * 1024

/** What stands where a JPEG tells its size; C4, C8 and CC are tables. */
const isFrame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)

/** Passes over what stands between the parts, as browsers do. */
function jpegPixels(start: Buffer) {
  for (let place = start.indexOf(0xff, 2); place > 0; place = start.indexOf(0xff, place)) {
    while (start[place] === 0xff) place++
    const marker = start[place++]!
    if (isFrame(marker)) return start.readUInt16BE(place + 3) * start.readUInt16BE(place + 5)
    if (marker > 1 && (marker < 0xd0 || marker > 0xd7)) place += start.readUInt16BE(place)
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
  // A negative height counts from the top.
  bmp: (start) => Math.abs(start.readInt32LE(18) * start.readInt32LE(22)),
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
