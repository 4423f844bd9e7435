import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { leaveDatabases, prepareDatabases } from './platform/database/work'
import { followKeyboard, handOverComposed, tapByKeys } from './platform/keyboard'
import { explainFailure, offerRestart } from './platform/outdated'
import { installStack, keepLink, openFirst, openKept } from './platform/pages/stack'
import { keepBuild, takeOverBuild } from './platform/service-worker'
import { closeSplash, restart } from './platform/system'
import { findPage } from './router'
import { $account } from './shell/account'
import { $http } from './shell/http'
import { admits, followVisibility, hasTokens, initAppData, launch, whenTokensGone } from './shell/launch'
import { plugIn } from './shell/plugged'
import { CallFailure } from './shell/post'
import { $ws } from './shell/ws'
import './styles/base.css'
import './styles/vant.css'

const home = '/pages/index/index'
const login = '/pages/login/login?type=0'

// Whoever does not mind that a call fails need not say so.
addEventListener('unhandledrejection', (event) => {
  if (event.reason instanceof CallFailure) event.preventDefault()
})

// iPhones show what is pressed only where someone listens to touches.
addEventListener('touchstart', () => {}, { passive: true })

// Signed out in another window, the person must not stay in this one.
window.addEventListener('storage', ({ key, newValue }) => {
  if (key === 'refreshToken' && !newValue) restart()
})
// Back from elsewhere may bring the page as it was left: its line is cut, and it does not know of a sign-out since. So it begins
// anew, and meanwhile leaves the databases to others.
window.addEventListener('pagehide', ({ persisted }) => {
  if (!persisted) return
  leaveDatabases()
  // The server may be slow: until it answers, nobody reads what stood there.
  document.body.hidden = true
})
window.addEventListener('pageshow', ({ persisted }) => persisted && restart())

// Other parts than pages, as the viewer of pictures.
addEventListener('vite:preloadError', () => void offerRestart())

async function start() {
  const hadTokens = hasTokens()
  // Before anything is fetched: browsers let a newer build wait for a minute, or longer, while the old one is busy.
  if (await takeOverBuild()) return restart()
  // The home page comes while the server looks at the login, or while the person types.
  if (hadTokens) fetchHome()
  else addEventListener('pointerdown', fetchHome, { once: true })

  const app = createApp(App).use(createPinia())
  installStack({
    async find(to) {
      const page = await findPage(to)
      // All others read as whom the person acts when they are made.
      if (page.path !== home && hasTokens()) await $account.untilKnown()
      return page
    },
    admits,
    entrance: login,
    onFailure: explainFailure,
  })
  plugIn(() => import('./signed-in'))
  $http.onTokensGone(whenTokensGone)
  $ws.onCommand(() => import('./shell/commands'))

  launch()
  followVisibility()
  followKeyboard()
  handOverComposed()
  tapByKeys()
  const signedIn = await initAppData()
  const decided = performance.now()
  await openFirst({
    root: signedIn ? home : login,
    address: await addressed(signedIn),
    mayReturn: (path) => (signedIn ? !path.startsWith('/pages/login/') : admits(path)),
  })
  // A page that was asked for before the app started anew, or before the person signed in, maybe in another window.
  void openKept()
  app.mount('#app')
  closeSplash(hadTokens ? decided + 500 - performance.now() : 0)
  keepBuild()
}

function fetchHome() {
  void findPage(home)
  // At once, and not only when the list of pages is there.
  import('./pages/index/index.vue').catch(() => {})
  prepareDatabases()
}

// Nothing may wait at the top level: other files use the shared code that the build puts into this one.
void start()

/** The page named by the browser's address, where it is one to open over the first. */
async function addressed(signedIn: boolean) {
  const { pathname, search } = location
  // The codes of people and organisations are addresses that name no page.
  const isCode = pathname === '/' && search.startsWith('?qrcode=')
  const { path, matched, fullPath, meta } = await findPage(
    (isCode ? '/pages/open/scanned' : pathname) + search,
  )
  const isEntry = path === '/pages/init' || path.startsWith('/pages/login/login')
  const mayOpen = signedIn || admits(path)
  // Without an entry of the app it has come from outside.
  if (!mayOpen && meta.linkable && !history.state) keepLink(fullPath)
  return matched.length && !isEntry && mayOpen ? fullPath : undefined
}
