/** Pictures are searched at no more than this many pixels on their long side. */
const maxSide = { camera: 640, picture: 1600 }

/** The text of a QR code in a photo, or in what the camera shows; empty when there is none. */
export async function readQrcode(source: HTMLVideoElement | ImageBitmap) {
  const { default: jsQR } = await import('jsqr')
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
  const image = context.getImageData(0, 0, canvas.width, canvas.height)
  return jsQR(image.data, image.width, image.height)?.data ?? ''
}
