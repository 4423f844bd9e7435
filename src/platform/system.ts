import { isWebAddress } from '@rules/addresses'
import { hex } from '@rules/hex'
import { ref, watch } from 'vue'
import { appid, version, versionCode } from '../../version.json'
import { storage } from './storage'

export interface SystemInfo {
  brand: string
  model: string
  /** "android" or "ios"; other machines count as android. */
  platform: 'android' | 'ios'
  windowWidth: number
  windowHeight: number
  statusBarHeight: number
}

/** As big as the window, however much of it is seen while the person enlarges the page. */
const page = () => document.documentElement
/** The app's column: as wide as a phone also on a wide screen. */
const appWidth = () => Math.min(page().clientWidth, 480)
export const upx = (units: number) => (units * appWidth()) / 750
/** A length for a style: pixels, or a text with its unit, "38upx" too. */
export const cssLength = (length: number | string) =>
  String(length)
    .replace(/^[\d.]+$/, '$&px')
    .replace(/^([\d.]+)upx$/, 'calc($1 * var(--upx))')

export function getSystemInfo(): SystemInfo {
  const agent = navigator.userAgent
  const ios = /iPhone|iPad|iPod/.test(agent)
  const device = /Android [^;)]*; ([^;)]+?)(?: Build|[;)])/.exec(agent)?.[1] ?? ''
  return {
    brand: ios ? 'Apple' : (device.split(' ')[0] ?? ''),
    model: ios ? 'iPhone' : device,
    platform: ios ? 'ios' : 'android',
    windowWidth: appWidth(),
    windowHeight: page().clientHeight,
    statusBarHeight: parseFloat(getComputedStyle(page()).getPropertyValue('--status-bar')) || 0,
  }
}

/** "none" while the phone is offline. */
export const getNetworkType = async () => (navigator.onLine ? 'unknown' : 'none')

/** For screens that say so while the phone is offline. */
export const isOnline = ref(true)

/** In milliseconds: a network is said to be back a moment before it carries anything. */
const settling = 3000

/** Does something each time the network is back, and once more when it surely works, as long as the page around it lives. */
export const whenOnline = (action: () => unknown) =>
  watch(isOnline, (online, _, onCleanup) => {
    if (!online) return
    action()
    const again = setTimeout(action, settling)
    onCleanup(() => clearTimeout(again))
  })

export function onNetworkStatusChange(listener: (connected: boolean) => void) {
  isOnline.value = navigator.onLine
  const tell = (connected: boolean) => () => listener((isOnline.value = connected))
  addEventListener('online', tell(true))
  addEventListener('offline', tell(false))
}

/** What this client is built as. */
export const build = { appid, version, versionCode: String(versionCode) }

/** The push service's id of this installation: a random text, made once and kept. */
export async function getPushClientId(): Promise<string> {
  const kept = storage.get<string>('pushClientId')
  if (kept) return kept
  const made = hex(crypto.getRandomValues(new Uint8Array(16)))
  storage.set('pushClientId', made)
  return made
}

/** The app was quit; its frame offers to open it again. */
export const closed = ref(false)

export function quit() {
  close()
  closed.value = true
}
export const restart = () => location.reload()

/** Opens a web page outside the app: in a window of its own, or in this one where the browser allows no other. */
export function openBrowser(url: string) {
  if (!isWebAddress(url)) return console.warn('not a web address')
  const opened = open(url)
  if (opened) opened.opener = null
  else location.assign(url)
}

/** The splash screen of the document, over everything until the first page stands. */
export const closeSplash = (delay = 0) => setTimeout(() => document.getElementById('splash')?.remove(), delay)
