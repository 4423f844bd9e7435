import { shallowRef } from 'vue'
import { toast } from './toast'

const ask = (address: string) =>
  // No service worker answers to this method.
  fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(5000) })

/** The server has a newer build, and no longer the files of the one that runs. */
async function isOutdated() {
  const { src } = document.querySelector<HTMLScriptElement>('script[type=module][src]')!
  const [own, next] = await Promise.all([ask(src), ask('/')])
  return own.status === 404 && next.ok
}

/** Two parts of the app may miss the same file: they ask once, or the person would be told a second time. */
let asking: Promise<boolean> | undefined

/** What to do before the app starts anew, where the person is asked for that. */
export const offeredRestart = shallowRef<() => void>()

/** Something of the app does not come. Offers to start a newer build if the server has one; tells whether it has. */
export async function offerRestart(keep?: () => void) {
  asking ??= isOutdated()
    .catch(() => false)
    .finally(() => (asking = undefined))
  const outdated = await asking
  if (outdated) offeredRestart.value = keep ?? offeredRestart.value ?? (() => {})
  return outdated
}

/** Says why a page could not be opened. In a newer build the app goes on there. */
export async function explainFailure(isUnknown: boolean, keep: () => void) {
  if (!(await offerRestart(keep))) toast(isUnknown ? '没有这个页面' : '页面打开失败，请检查网络')
}
