/** Lengths in pixels, measured from the top left corner of the crop page. */
interface Size {
  width: number
  height: number
}

export interface Box extends Size {
  x: number
  y: number
}

/** The picture before it is scaled and turned about its centre; `turns` are quarter turns, clockwise. */
export interface Picture extends Box {
  scale: number
  turns: number
}

const leastSide = 50

/** Where a picture and its frame stand at first. `ratio` is the frame's width by its height; without it the frame is free. */
export function placed(area: Size, real: Size, ratio?: number): { picture: Picture; frame: Box } {
  const width = area.width
  const height = (real.height * width) / real.width
  const centred = (size: Size) => ({
    ...size,
    x: (area.width - size.width) / 2,
    y: (area.height - size.height) / 2,
  })
  return {
    picture: { ...centred({ width, height }), scale: 1, turns: 0 },
    frame: centred(firstFrame({ width, height }, area, ratio)),
  }
}

function firstFrame(picture: Size, area: Size, ratio?: number): Size {
  if (!ratio) {
    const height = 0.94 * picture.height
    return { width: 0.94 * picture.width, height: height < area.height ? height : 0.94 * area.height }
  }
  if (picture.height < picture.width / ratio) return { width: picture.height * ratio, height: picture.height }
  const width = picture.width / 1.2
  return { width, height: width / ratio }
}

/** The scale after two fingers have moved apart by `travel`, or together where it is negative. */
export function pinched({ width, height }: Size, scale: number, travel: number) {
  const change = Math.min(1 / Math.max(width, height), 0.1) * travel
  return scale + change > 0 ? scale + change : scale
}

/** The room that the scaled picture takes. Turns are left aside. */
const scaled = ({ x, y, width, height, scale }: Picture): Box => ({
  x: x + (width - width * scale) / 2,
  y: y + (height - height * scale) / 2,
  width: width * scale,
  height: height * scale,
})

export function covers(picture: Picture, frame: Box) {
  const { x, y, width, height } = scaled(picture)
  return (
    x <= frame.x && y <= frame.y && x + width >= frame.x + frame.width && y + height >= frame.y + frame.height
  )
}

/** A moved picture that leaves a gap in the frame is pulled back until its edge meets the frame's. */
export function pulledBack(picture: Picture, frame: Box): Picture {
  const box = scaled(picture)
  const pull = (start: number, size: number, frameStart: number, frameSize: number) => {
    const missing = frameStart + frameSize - (start + size)
    return missing > 0 ? missing : Math.min(frameStart - start, 0)
  }
  return {
    ...picture,
    x: picture.x + pull(box.x, box.width, frame.x, frame.width),
    y: picture.y + pull(box.y, box.height, frame.y, frame.height),
  }
}

export const handles = [
  'left-top',
  'middle-top',
  'right-top',
  'middle-right',
  'right-bottom',
  'middle-bottom',
  'left-bottom',
  'middle-left',
] as const
export type Handle = (typeof handles)[number]

/**
 * The frame while a handle is dragged: `start` is the frame when the drag began, `now` as it stands. An edge that would
 * leave the picture stays where it is.
 */
export function dragged(now: Box, start: Box, handle: Handle, dx: number, dy: number, picture: Picture): Box {
  const frame = { ...now }
  const right = start.x + start.width
  const bottom = start.y + start.height
  if (handle.includes('left') && start.x + dx >= picture.x) {
    frame.width = Math.max(start.width - dx, leastSide)
    frame.x = right - frame.width
  }
  if (handle.includes('right') && right + dx <= picture.x + picture.width)
    frame.width = Math.max(start.width + dx, leastSide)
  if (handle.includes('top') && start.y + dy >= picture.y) {
    frame.height = Math.max(start.height - dy, leastSide)
    frame.y = bottom - frame.height
  }
  if (handle.includes('bottom') && bottom + dy <= picture.y + picture.height)
    frame.height = Math.max(start.height + dy, leastSide)
  return frame
}
