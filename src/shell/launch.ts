import { getSystemInfo, onNetworkStatusChange } from '@/platform/system'
import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { $account } from './account'
import { appConfig } from './appConfig'
import { clearAppBadge } from './badge'
import { cache_file_util } from './fileCache'
import { $localCache } from './localCache'
import { $login } from './login'
import { identyMessageApi } from './notices'
import { runPlugged } from './plugged'
import { session } from './session'
import { startWork } from './startWork'
import { $token } from './token'

/** Somebody has signed in before. */
export const hasTokens = () => !!($token.getToken() || $token.getRefreshToken())

/** Whether the server has not let the person in, or not yet. Their tokens may still be good at another start. */
let isOutside = () => false
const isSignedIn = () => hasTokens() && !isOutside()

const tellLoginOver = () => void toast('登录已失效，请重新登录')

/** The server has taken the tokens back. Who is not in yet is at the sign-in already, and keeps what they have typed. */
export function whenTokensGone() {
  if (isOutside()) return
  tellLoginOver()
  void $login.clearLoginInfo()
}

function storeHeights() {
  const { windowHeight, statusBarHeight } = getSystemInfo()
  storage.set('windowHeight', windowHeight)
  storage.set('statusBarHeight', statusBarHeight)
}

function followNetwork() {
  onNetworkStatusChange((connected) => {
    appConfig.setAppNetworkState(connected)
    if (!isSignedIn()) return
    runPlugged('online', connected)
    if (connected) $account.loadMissing()
    identyMessageApi.initAllIdentyMessage()
  })
}

/** What happens at every start, in this order, before the first page. */
const launchSteps = [
  storeHeights,
  () => void appConfig.checkAppConfig(),
  () => appConfig.setAppShow(true),
  followNetwork,
  appConfig.setSystemInfo,
  appConfig.initAppConfigData,
  () => void appConfig.setWgtVersion(),
  $localCache.loadLocalToStore,
  () => cache_file_util.clearCahce(1),
]
export function launch() {
  for (const step of launchSteps) {
    try {
      step()
    } catch (error) {
      // What an older build has stored must not keep the app from starting.
      console.error('a launch step failed', error)
    }
  }
}

function onShow() {
  appConfig.setAppShow(true)
  clearAppBadge()
  if (isSignedIn()) runPlugged('shown')
}

/** Tells the app when it comes to the foreground, now and later, and when it leaves. */
export function followVisibility() {
  onShow()
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) appConfig.setAppShow(false)
    else onShow()
  })
}

/** Nobody waits longer for the server: if it doesn't let them in, they are told when it says so. */
const patience = 1000

/** Whether the person is let in. Starts all that a signed-in person needs, and waits only for the login check. */
export async function initAppData() {
  if (!hasTokens()) return false
  isOutside = session.begin()
  runPlugged('restored')
  const refreshToken = $token.getRefreshToken()
  const check = $token.checkLoginState()
  const decided = await Promise.race([check, wait(patience)])
  if (!(decided ?? $token.checkLocalLoginState())) {
    tellLoginOver()
    return false
  }
  isOutside = () => false
  // A later word about tokens that the phone has no more says nothing.
  void check.then((signedIn) => signedIn || refreshToken !== $token.getRefreshToken() || whenTokensGone())
  startWork()
  return true
}

/** Pages for everybody; all others want somebody signed in. */
const openPages = [
  '/pages/login/',
  '/pages/mgr/personal/about/service-agreement/',
  '/pages/open/explorer_page',
  '/pages/open/public_tip',
]
export const admits = (path: string) => isSignedIn() || openPages.some((open) => path.startsWith(open))
