import { getSystemInfo } from '@/platform/system'

/**
 * The anchor below a button of the title bar, by its way from the right edge and from the phone's own bar, in pixels:
 * there, things are as big on every phone.
 */
export function inTitleBar(right: number, down: number) {
  const { windowWidth, statusBarHeight } = getSystemInfo()
  const scale = 375 / windowWidth
  return { x: (windowWidth - right) * scale, y: (statusBarHeight + down) * scale }
}
