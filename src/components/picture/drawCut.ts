import type { Box, Picture } from './cropGeometry'

/** What the frame shows of a picture, with so many pixels for each of the page. */
export interface Cut {
  picture: Picture
  frame: Box
  pixelRatio: number
}

export const sizeOf = ({ frame, pixelRatio }: Cut) => ({
  width: Math.round(frame.width * pixelRatio),
  height: Math.round(frame.height * pixelRatio),
})

/** Draws it on a canvas of that size; white where the picture does not reach. */
export function drawCut<Canvas extends HTMLCanvasElement | OffscreenCanvas>(
  canvas: Canvas,
  image: CanvasImageSource,
  { picture: { x, y, width, height, scale, turns }, frame }: Cut,
) {
  const context = canvas.getContext('2d') as CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.scale(canvas.width / frame.width, canvas.height / frame.height)
  context.translate(x + width / 2 - frame.x, y + height / 2 - frame.y)
  context.rotate((turns * Math.PI) / 2)
  context.scale(scale, scale)
  context.drawImage(image, -width / 2, -height / 2, width, height)
  return canvas
}
