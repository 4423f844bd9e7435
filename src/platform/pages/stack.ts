import { computed, markRaw, nextTick, ref, shallowRef } from 'vue'
import { loadRouteLocation, type LocationQuery, type RouteLocationResolved } from 'vue-router'
import { entry, here, walkTo, type Entry, type Handed } from './entries'
import { consumesBack, createPage, nextShow, type Page } from './page'

// Each open page has one entry in the browser's history. When the person moves through the history, the pages follow, or
// call it back.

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

interface Rules {
  /** What an address names; without a match where there is no such page. */
  find: (to: string | { path: string; query: LocationQuery }) => Promise<RouteLocationResolved>
  /** Whether this person may open the page now; also asked when the browser's own buttons lead there. */
  admits: (path: string) => boolean
  /** Where people are led who may no longer see any open page. */
  entrance: string
  /**
   * A page does not come, or there is none of this name. Whoever starts the app anew goes on with what was asked for, if
   * that is kept.
   */
  onFailure: (isUnknown: boolean, keep: () => void) => void
}

/** A call that opens a page. */
interface Wish {
  way: keyof typeof ways
  url: string
  given?: unknown
  linked?: boolean
}

let rules: Rules

const savedKey = 'pages'
const wishKey = 'wish'

export function installStack(theRules: Rules) {
  rules = theRules
  window.addEventListener('popstate', ({ state }) => {
    // Safari may still say where it stood before, once somebody has walked on in a web page within the app.
    if (state?.position !== history.state?.position) history.replaceState(state, '')
    moved = state !== null
    // A "#" typed into the address has made an entry of its own. Before the first page it may come with a link.
    if (!moved && topPage()) history.replaceState({ position: topPage()!.position + 1 } satisfies Entry, '')
    callOff()
    void inTurn()
  })
}

let begin = () => {}
let last: Promise<unknown> = new Promise<void>((resolve) => (begin = resolve))

/** The page whose call begins right now. */
let caller: Page | undefined
/** What the call opens that runs now. */
let wished: Wish | undefined

/**
 * Makes calls in the name of a page. They end with it: whoever has left it is not moved by an answer that comes late.
 * While another page lies over it, they wait.
 */
export const callsOf =
  (page: Page) =>
  <Values extends unknown[], Result>(call: (...values: Values) => Result) =>
  async (...values: Values) => {
    if (page !== topPage() && stack.value.includes(page)) await nextShow(page)
    if (page !== topPage()) return
    caller = page
    try {
      return call(...values)
    } finally {
      caller = undefined
    }
  }

/** Calls run one after another, from the first page on; each ends when the new top page is drawn. */
function inTurn(run = async () => {}, wish?: Wish): Promise<void> {
  const by = caller
  const turn = last.then(async () => {
    const slow = setTimeout(() => (opening.value = true), 150)
    try {
      await follow()
      wished = wish
      if (!by || by === topPage()) await run()
      await nextTick()
    } finally {
      wished = undefined
      clearTimeout(slow)
      opening.value = false
    }
  })
  last = turn.catch(() => {})
  return turn
}

/** The person has moved through the history since the pages last followed. */
let moved = false

/** Where the browser has left the entry of the top page, the pages go along or call it back. */
async function follow() {
  const top = topPage()
  const byPerson = moved
  moved = false
  if (top && here() !== top.position && !(byPerson && (await goesAlong(top)))) await returnTo(top)
}

async function goesAlong(top: Page) {
  if (here() < top.position && consumesBack(top)) return false
  if (here() >= stack.value[0]!.position) return (await showEntry()) || moved
  // The browser's own Back may pass pages that nobody has touched, as the one below a link from outside.
  if (stack.value.length > 1) {
    await goBack(1)
    return topPage() !== top || moved
  }
  // Back on the root page leaves the app. Where there is nothing to leave to, the next touch leads in again.
  addEventListener('pointerdown', () => void inTurn(), { once: true })
  history.back()
  return true
}

/** Shows the page of the entry at which the browser stands; false when it cannot be shown. */
async function showEntry() {
  const to = await found(location.pathname + location.search)
  const shown = !!to && rules.admits(to.path) && (await fetched(to))
  if (shown) settle(to)
  return shown
}

/** Walks to the entry of an open page. Where the browser has dropped that one, the page takes the entry reached. */
async function returnTo(page: Page) {
  if (await walkTo(page.position)) return
  page.position = here()
  history.replaceState({ position: page.position } satisfies Entry, '', page.url)
}

/** The page of the browser's entry comes to the top: one that lies there already, a living tab, or a new one. */
function settle(to: RouteLocationResolved) {
  const { position, handed = {} } = entry()!
  const page =
    stack.value.find((page) => page.position === position && page.url === to.fullPath) ??
    tabs.value.find((page) => page.path === to.path) ??
    createPage({ url: to.fullPath, path: to.path, meta: to.meta, position })
  page.position = position
  if (!page.component) {
    page.query = { ...plainQuery(to), ...handed.secret }
    page.given = handed.given
    page.linked = !!handed.linked
    page.component = markRaw(to.matched.at(-1)!.components!.default as object)
  }
  if (to.meta.isTabBar && !tabs.value.includes(page)) tabs.value = [...tabs.value, page]
  stack.value = [...stack.value.filter((other) => other.position < position && other !== page), page]
  sessionStorage.setItem(savedKey, JSON.stringify(stack.value.map((page) => [page.url, page.position])))
}

const plainQuery = ({ query }: Pick<RouteLocationResolved, 'query'>) =>
  Object.fromEntries(Object.entries(query).map(([name, value]) => [name, String([value].flat()[0] ?? '')]))

function fail(isUnknown: boolean) {
  const wish = wished
  rules.onFailure(isUnknown, () => wish && keepWish(wish))
}

let callOff = () => {}

/** Waits for something of a page; gives nothing when it does not come, or when the person goes back meanwhile. */
async function inTime<Part>(part: Promise<Part>) {
  let patience: ReturnType<typeof setTimeout> | undefined
  try {
    return await new Promise<Part | undefined>((resolve, reject) => {
      callOff = () => resolve(undefined)
      patience = setTimeout(reject, 15000)
      part.then(resolve, reject)
    })
  } catch {
    fail(false)
  } finally {
    clearTimeout(patience)
  }
}

/** What an address names; the person is told where it names no page. */
async function found(address: string) {
  const to = await inTime(rules.find(address))
  if (!to || to.matched.length) return to
  console.warn(`no such page: ${to.path}`)
  fail(true)
}

/** Fetches the code of a page; false when it does not come. */
const fetched = async (to: RouteLocationResolved) => !!(await inTime(loadRouteLocation(to)))

/** Has the code of a page ready before the tap that may lead there. */
export const fetchAhead = (url: string) =>
  void rules
    .find(url)
    .then(loadRouteLocation)
    .catch(() => {})

interface Opened {
  to: RouteLocationResolved
  handed: Handed
}

/** What it takes to open an address; nothing where it names no such page, or one that cannot be had. */
async function obtain(
  url: string,
  isTab?: boolean,
  given?: unknown,
  linked?: boolean,
): Promise<Opened | undefined> {
  const named = await found(url)
  // Back, pressed meanwhile, was meant for the page that did not come.
  if (!named) return void (moved = false)
  const { path, query, meta } = named
  if (!!meta.isTabBar !== (isTab ?? !!meta.isTabBar))
    return void console.warn(`no such ${isTab ? 'tab' : 'page'}: ${path}`)
  if (!rules.admits(path)) {
    const top = topPage()
    if (top && !rules.admits(top.path)) void reLaunch(rules.entrance)
    return
  }
  const [secret, open] = [{ ...query }, { ...query }]
  for (const name of Object.keys(query)) delete (meta.secret?.includes(name) ? open : secret)[name]
  const to = await rules.find({ path, query: open })
  // The history keeps plain copies only.
  const handed = JSON.parse(JSON.stringify({ secret: plainQuery({ query: secret }), given, linked }))
  if (await fetched(to)) return { to, handed }
  moved = false
}

/** Tapped twice, a page opens once. */
const isOnTop = ({ to, handed }: Opened) =>
  topPage()?.url === to.fullPath && JSON.stringify(entry()!.handed) === JSON.stringify(handed)

function open(way: 'pushState' | 'replaceState', { to, handed }: Opened) {
  const position = here() + (way === 'pushState' ? 1 : 0)
  history[way]({ position, handed } satisfies Entry, '', to.fullPath)
  settle(to)
}

export const navigateTo = (url: string, given?: unknown, linked?: boolean) =>
  inTurn(
    async () => {
      const opened = await obtain(url, false, given, linked)
      if (opened && !isOnTop(opened)) open('pushState', opened)
    },
    { way: 'navigateTo', url, given, linked },
  )

export const redirectTo = (url: string, given?: unknown) =>
  inTurn(
    async () => {
      const opened = await obtain(url, false, given)
      if (!opened || isOnTop(opened)) return
      stack.value = stack.value.slice(0, -1)
      open('replaceState', opened)
    },
    { way: 'redirectTo', url, given },
  )

async function goBack(delta: number) {
  const page = stack.value.at(-1 - delta) ?? stack.value[0]!
  if (!page.component && !(await fetched(await rules.find(page.url)))) return
  await returnTo(page)
  await showEntry()
}

export const navigateBack = (delta = 1) => inTurn(() => goBack(delta))

/** Goes back to the nearest page of a route; gives false where none lies below. */
export async function backTo(path: string) {
  const below = stack.value.slice(0, -1).reverse()
  const place = below.findIndex((page) => page.path === path)
  if (place >= 0) await navigateBack(place + 1)
  return place >= 0
}

/** Closes the open pages and shows another one; a page that is still being fetched is not waited for. */
function startOver(url: string, isTab?: boolean) {
  callOff()
  return inTurn(
    async () => {
      const opened = await obtain(url, isTab)
      if (!opened) return
      // None could be opened yet where the person was signed out at the start.
      const root = stack.value[0]
      // Begun anew from the lowest entry, the history keeps nothing of the closed pages for the browser's Forward.
      const lowest = !root || (!isTab && (await walkTo(root.position - 1)))
      if (!lowest) await returnTo(root)
      stack.value = []
      if (!isTab) tabs.value = []
      open(lowest ? 'pushState' : 'replaceState', opened)
    },
    { way: isTab ? 'switchTab' : 'reLaunch', url },
  )
}

/** Shows a tab; every page that is no tab closes. */
export const switchTab = (url: string) => startOver(url.split('?')[0]!, true)

/** Closes everything, living tabs too, and opens one page. */
export const reLaunch = (url: string) => startOver(url)

const ways = { navigateTo, redirectTo, switchTab, reLaunch }

/** The Back key, or the arrow in a title bar: the page is asked first. */
export const pressBack = () => (window.navigation?.canGoBack === false ? void navigateBack() : history.back())

/** Goes back and hands a value to the page that is shown then. */
export const backWith = (method: string, value?: unknown) =>
  inTurn(async () => {
    await goBack(1)
    await nextTick()
    callPage(topPage(), method, value)
  })

/** Calls what a page exposes under a name. */
function callPage(page: Page | undefined, method: string, ...values: unknown[]) {
  const call = page && Object.hasOwn(page.exposed, method) ? page.exposed[method] : undefined
  if (typeof call !== 'function') throw new Error(`page ${page?.path} has no ${method}`)
  return call(...values)
}

/** Living pages of a route, the lowest first; each may be shown again. */
export const pagesOf = (path: string) => {
  const living = new Set([...tabs.value, ...stack.value])
  return [...living].filter((page) => page.component && page.path === path)
}

/** What cannot be opened now waits for the next start, or for somebody signed in. */
const keepWish = (wish: Wish) => sessionStorage.setItem(wishKey, JSON.stringify(wish))
/** A link from outside that only somebody signed in may follow waits for them, also over a reload. */
export const keepLink = (url: string) => keepWish({ way: 'navigateTo', url, linked: true })

/** Opens what has waited, if anything, once the person may see it. */
export function openKept() {
  const { way, url, given, linked }: Partial<Wish> = JSON.parse(sessionStorage.getItem(wishKey) ?? '{}')
  if (!way || !url || !rules.admits(url.split('?')[0]!)) return
  sessionStorage.removeItem(wishKey)
  return ways[way](url, given, linked)
}

interface First {
  root: string
  /** Named by the browser's address; opens over the root. */
  address?: string
  /** Whether a page that lay on the stack before a reload may lie there again. */
  mayReturn: (path: string) => boolean
}

/** Whether a link from outside may open the address. */
async function isHarmless(address: string) {
  const { path, query, meta } = await rules.find(address)
  const harmless = !!meta.linkable || !Object.keys(query).length
  if (!harmless) console.warn(`no link from outside hands parameters to ${path}`)
  return harmless
}

/** The first page of this run. After a reload, or coming back by Forward, the stack is there again. */
export async function openFirst({ root, address, mayReturn }: First) {
  const saved: [string, number][] = JSON.parse(sessionStorage.getItem(savedKey) ?? '[]')
  const own = entry()
  const position = own?.position
  const known = saved.some(([, own]) => own === position || own - 1 === position)
  const before = known ? await Promise.all(saved.map(([url]) => rules.find(url))) : []
  if (known && before.every(({ path }) => mayReturn(path))) {
    stack.value = before.map(({ path, meta }, place) => {
      const [url, position] = saved[place]!
      return createPage({ url, path, meta, position })
    })
    // What lay over another page was opened for that moment only.
    const lasting = stack.value.filter((page) => !page.meta.transparent)
    const root = stack.value[0]!
    let shown: boolean
    do {
      await returnTo(lasting.findLast((page) => page.position <= here()) ?? root)
      moved = false
      shown = await showEntry()
      // Back, pressed meanwhile, asks for the page below.
    } while (!shown && moved)
    if (!shown) {
      await returnTo(root)
      // An entry of another run may have the same position.
      history.replaceState(history.state, '', root.url)
      await showEntry()
    }
  } else {
    const lowest = position ?? (saved.at(-1)?.[1] ?? 0) + 1
    const over = address && (own || (await isHarmless(address))) ? await obtain(address) : undefined
    // An address without an entry of the app has come from outside.
    if (over) Object.assign(over.handed, own ? own.handed : { linked: true })
    const first = await obtain(root)
    // Only now does the address change: a reload before that asks for the same page.
    history.replaceState({ position: lowest } satisfies Entry, '', root)
    for (const opened of [first, over]) if (opened) open('pushState', opened)
  }
  begin()
}
