import readerFile from 'zxing-wasm/reader/zxing_reader.wasm?url'

/** Pictures are searched at no more than this many pixels on their long side. */
const maxSide = { camera: 640, picture: 1600 }

function pixelsOf(source: HTMLVideoElement | ImageBitmap) {
  const [width, height, max] =
    source instanceof HTMLVideoElement
      ? [source.videoWidth, source.videoHeight, maxSide.camera]
      : [source.width, source.height, maxSide.picture]
  const scale = Math.min(1, max / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = width * scale
  canvas.height = height * scale
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  return context.getImageData(0, 0, canvas.width, canvas.height)
}

/** The text of a QR code in a photo, or in what the camera shows; empty when there is none. */
export async function readQrcode(source: HTMLVideoElement | ImageBitmap) {
  const { default: jsQR } = await import('jsqr')
  const image = pixelsOf(source)
  return jsQR(image.data, image.width, image.height)?.data ?? ''
}

const overrides = { locateFile: () => readerFile }

/**
 * The text of a QR, Aztec or PDF417 code in a photo; empty when there is none. What reads all three is large, and fetched
 * only for a photo without a plain QR code.
 */
export async function readCode(picture: ImageBitmap) {
  const text = await readQrcode(picture)
  if (text) return text
  const { prepareZXingModule, purgeZXingModule, readBarcodes } = await import('zxing-wasm/reader')
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch (error) {
    // Otherwise the next call would get the same failure.
    purgeZXingModule()
    throw error
  }
  const codes = await readBarcodes(pixelsOf(picture), {
    formats: ['QRCodeModel2', 'AztecCode', 'PDF417'],
    textMode: 'Plain',
  })
  return codes.find(({ text }) => text)?.text ?? ''
}
