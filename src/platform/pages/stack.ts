import { computed, markRaw, nextTick, ref, shallowRef } from 'vue'
import {
  START_LOCATION,
  type RouteLocationNormalized,
  type RouteLocationPathRaw,
  type Router,
} from 'vue-router'
import { consumesBack, createPage, type Page } from './page'

/** Open pages from the bottom to the top. */
const stack = shallowRef<Page[]>([])
/** Tab pages live on when another tab is shown. */
const tabs = shallowRef<Page[]>([])

export const getPages = () => stack.value
export const topPage = () => stack.value.at(-1)
/** All living pages, in the order they were made, so that none ever moves in the document. */
export const livingPages = computed(() =>
  [...new Set([...tabs.value, ...stack.value])].filter((page) => page.component).sort((a, b) => a.id - b.id),
)
/** A page is being fetched for longer than a moment. */
export const opening = ref(false)

let router: Router
/** The walk through the history was asked by code: pages are not asked whether they let go. */
let byCode = false
/** The walk passes entries whose pages must not be shown. */
let passing = false
/** The next page replaces all others, living tabs too. */
let anew = false
let arrived = () => {}

const here = () => history.state.position as number
const savedKey = 'pages'

function show(pages: Page[]) {
  stack.value = pages
  sessionStorage.setItem(savedKey, JSON.stringify(pages.map((page) => [page.url, page.position])))
}

interface Rules {
  /** Whether this person may open the page now; also asked when the browser's own buttons lead there. */
  admits: (path: string) => boolean
  /** A page could not be fetched. */
  onFailure: () => void
}

/** Turns the browser's history, kept by the router, into the stack. */
export function installStack(theRouter: Router, { admits, onFailure }: Rules) {
  router = theRouter
  router.beforeEach((to) => {
    const [root, top] = [stack.value[0], topPage()]
    const leaves = root && here() < root.position
    if (!passing && !leaves && !admits(to.path)) return false
    if (!byCode && top && here() < top.position && refusesBack(top)) return false
  })
  router.afterEach((to, from, failure) => {
    const root = stack.value[0]
    if (!failure && !passing) {
      if (root && here() < root.position) return leaveApp(from)
      settle(to)
    }
    arrived()
  })
  router.onError(() => {
    arrived()
    onFailure()
  })
}

/** The page keeps itself: what it asks for meanwhile waits until the browser is back at its entry. */
function refusesBack(page: Page) {
  let settled = () => {}
  const outcome = new Promise<void>((resolve) => (settled = resolve))
  last = last.then(() => outcome)
  const refused = consumesBack(page)
  if (refused) addEventListener('popstate', settled, { once: true })
  else settled()
  return refused
}

/**
 * Below the root page lies one more entry, so that Back on the root asks the page first. Who gets there leaves the
 * app; Forward, or nothing to leave to, leads in again.
 */
function leaveApp(from: RouteLocationNormalized) {
  const entered = from === START_LOCATION
  if (!entered) history.back()
  setTimeout(() => router.go(1), entered ? 0 : 1000)
}

/** The address shown now belongs to the top page: one that lies there already, a living tab, or a new one. */
function settle(to: RouteLocationNormalized) {
  const position = here()
  if (anew) {
    stack.value = []
    tabs.value = []
  }
  const page =
    stack.value.find((page) => page.position === position && page.url === to.fullPath) ??
    tabs.value.find((page) => page.path === to.path) ??
    createPage({ url: to.fullPath, path: to.path, meta: to.meta, position })
  page.position = position
  if (!page.component) {
    const { secret = {}, given } = history.state
    page.query = { ...plainQuery(to), ...secret }
    page.given = given
    page.component = markRaw(to.matched.at(-1)!.components!.default as object)
  }
  if (to.meta.isTabBar && !tabs.value.includes(page)) tabs.value = [...tabs.value, page]
  show([...stack.value.filter((other) => other.position < position && other !== page), page])
}

const plainQuery = (to: Pick<RouteLocationNormalized, 'query'>) =>
  Object.fromEntries(Object.entries(to.query).map(([name, value]) => [name, String([value].flat()[0] ?? '')]))

/** What the router needs to open an address; secret fields and records travel in the history's state. */
function target(url: string, given?: unknown): RouteLocationPathRaw {
  const { path, query, meta } = router.resolve(url)
  const [secret, open] = [{ ...query }, { ...query }]
  for (const name of Object.keys(query)) delete (meta.secret?.includes(name) ? open : secret)[name]
  const state = { secret: plainQuery({ query: secret }), given: given && JSON.parse(JSON.stringify(given)) }
  return { path, query: open, state }
}

/** A page that could not be fetched was told by the router's `onError`; the old page stays. */
const go = (way: 'push' | 'replace', to: RouteLocationPathRaw) => router[way](to).catch(() => {})

let last: Promise<unknown> = Promise.resolve()

/** Calls run one after another; each ends when the new top page is drawn. */
function inTurn(run: () => Promise<unknown>): Promise<void> {
  const turn = last.then(async () => {
    const slow = setTimeout(() => (opening.value = true), 150)
    try {
      await run()
      await nextTick()
    } finally {
      clearTimeout(slow)
      opening.value = false
    }
  })
  last = turn.catch(() => {})
  return turn
}

/** Counts pages only, where the browser can: web pages in a frame put entries of their own between them. */
function travel(steps: number) {
  const to = window.navigation?.entries()[navigation.currentEntry!.index + steps]
  if (!to) return router.go(steps)
  navigation.traverseTo(to.key).finished?.catch(() => {})
}

async function walk(steps: number) {
  if (!steps) return
  byCode = true
  await new Promise<void>((resolve) => {
    arrived = resolve
    travel(steps)
  })
  arrived = () => {}
  byCode = false
}

async function walkToRoot() {
  passing = true
  await walk(stack.value[0]!.position - here())
  passing = false
}

/** Whether the address names a page of this app; tabs are told apart, since they are only switched to. */
function opens(url: string, tab: boolean) {
  const { matched, meta } = router.resolve(url)
  const known = matched.length > 0 && !!meta.isTabBar === tab
  if (!known) console.warn(`no such ${tab ? 'tab' : 'page'}: ${url.split('?')[0]}`)
  return known
}

export const navigateTo = (url: string, given?: unknown) =>
  inTurn(async () => opens(url, false) && go('push', target(url, given)))

export const redirectTo = (url: string, given?: unknown) =>
  inTurn(async () => opens(url, false) && go('replace', { ...target(url, given), force: true }))

export const navigateBack = (delta = 1) =>
  inTurn(() => walk((stack.value.at(-1 - delta) ?? stack.value[0]!).position - here()))

/** Shows a tab; every page that is no tab closes. */
export const switchTab = (url: string) =>
  inTurn(async () => {
    if (!opens(url, true)) return
    await walkToRoot()
    await go('replace', { path: router.resolve(url).path, force: true })
  })

/** Closes everything, living tabs too, and opens one page. */
export const reLaunch = (url: string) =>
  inTurn(async () => {
    await walkToRoot()
    anew = true
    await go('replace', { ...target(url), force: true })
    anew = false
  })

/** The Back key, or the arrow in a title bar: the page is asked first. */
export const pressBack = () => router.back()

/** Goes back and hands a value to the page that is shown then. */
export async function backWith(method: string, value?: unknown) {
  await navigateBack()
  callPage(topPage(), method, value)
}

/** Calls what a page exposes under a name. */
export function callPage(page: Page | undefined, method: string, ...values: unknown[]) {
  const call = page && Object.hasOwn(page.exposed, method) ? page.exposed[method] : undefined
  if (typeof call !== 'function') throw new Error(`page ${page?.path} has no ${method}`)
  return call(...values)
}

/** Living pages of a route, the lowest first; each may be shown again. */
export const pagesOf = (path: string) => {
  const living = new Set([...tabs.value, ...stack.value])
  return [...living].filter((page) => page.component && page.path === path)
}

interface First {
  root: string
  /** Named by the browser's address; opens over the root. */
  address?: string
  /** Whether a page that lay on the stack before a reload may lie there again. */
  mayReturn: (path: string) => boolean
}

/** The first page of this run. After a reload, or coming back by Forward, the stack is there again. */
export async function openFirst({ root, address, mayReturn }: First) {
  const saved: [string, number][] = JSON.parse(sessionStorage.getItem(savedKey) ?? '[]')
  const position = history.state?.position
  const [bottom, top] = [saved[0]?.[1], saved.at(-1)?.[1]]
  const led = position !== undefined && position + 1 === bottom
  if (
    (led || position === top) &&
    saved.length &&
    saved.every(([url]) => mayReturn(router.resolve(url).path))
  ) {
    stack.value = saved.map(([url, position]) => {
      const { path, meta } = router.resolve(url)
      return createPage({ url, path, meta, position })
    })
    passing = led
    await router.replace({ ...target(location.pathname + location.search), state: undefined, force: true })
    passing = false
    if (led) await walk(1)
  } else {
    passing = true
    await router.replace(root)
    passing = false
    await router.push({ ...target(root), force: true })
    if (address) await router.push(target(address))
  }
  await nextTick()
}
