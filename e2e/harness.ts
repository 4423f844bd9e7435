import {
  test as base,
  expect,
  type BrowserContext,
  type FileChooser,
  type Locator,
  type Page,
  type Route,
} from '@playwright/test'
import { samplePhones } from '../server/seed/phones'
import type { TestAids } from '../server/tests/aids'
import { addressOf } from '@contract/calls'
import type { Ask, Data, Path } from '@contract/index'

interface Fixtures {
  /** The page on top; covered pages stay in the document. */
  top: Locator
  /** Opens the app on one more phone, for a person who is signed in there. A whole address leads to another server. */
  openPhone(phone: string, address?: string): Promise<Page>
}

export const topScreen = (page: Page) => page.locator('.page.top')

/**
 * What lies below a layer is inert and lets taps through, also where it is drawn over the layer by mistake. Nobody could see what
 * they tap there: the page goes, and says why.
 */
function refuseCovered() {
  window.addEventListener(
    'pointerdown',
    ({ target, clientX, clientY }) => {
      const inert = [...document.querySelectorAll<HTMLElement>('[inert]')]
      for (const element of inert) element.inert = false
      const seen = document.elementFromPoint(clientX, clientY)!
      for (const element of inert) element.inert = true
      const tapped = target as Element
      if (!tapped.contains(seen) && !seen.contains(tapped))
        document.body.textContent = `${tapped.outerHTML} is covered by ${seen.outerHTML}`
    },
    true,
  )
}

export const test = base.extend<Fixtures>({
  context: async ({ context }, use) => {
    await context.addInitScript(refuseCovered)
    await use(context)
  },
  top: async ({ page }, use) => use(topScreen(page)),
  openPhone: async ({ browser, baseURL }, use) => {
    const contexts: BrowserContext[] = []
    await use(async (phone, address = '/') => {
      const context = await browser.newContext({ baseURL: new URL(address, baseURL).origin })
      contexts.push(context)
      await context.addInitScript(refuseCovered)
      const page = await context.newPage()
      await signIn(page, phone)
      await Promise.all([page.waitForEvent('websocket'), page.goto(address)])
      return page
    })
    for (const context of contexts) await context.close()
  },
})
/** For `test.use`: the browser has a microphone and a camera, and may use them. */
export const withMicrophone: Parameters<typeof test.use>[0] = {
  permissions: ['microphone'],
  launchOptions: async ({ launchOptions }, use) =>
    use({
      ...launchOptions,
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    }),
}
export { expect }
export { samplePhones }

/** Reaches behind the screens of the test server. */
export async function aid<Name extends keyof TestAids>(
  page: Page,
  name: Name,
  ...[ask]: Parameters<TestAids[Name]>
): Promise<ReturnType<TestAids[Name]>> {
  const reply = await page.request.post(`/test-aids/${name}`, { data: ask ?? {} })
  expect(reply.ok(), `${name}: ${reply.status()}`).toBe(true)
  return reply.json()
}

/** Calls the server as a person does, or as the employee that they are. */
export async function call<P extends Path>(page: Page, phone: string, path: P, ask: Ask<P>, orgCode = '') {
  const { token } = await aid(page, 'signIn', { phone })
  const headers = { authorization: `Bearer ${token}`, orgCode }
  const reply = await page.request.post(addressOf(path), { data: ask, headers })
  return (await reply.json()).data as Data<P>
}

/** A phone number that nobody has yet. */
export const newPhone = () => `19${Math.random().toFixed(9).slice(2)}`

/** A new friend of the person writes to them. */
export async function beWrittenTo(page: Page, phone: string, text: string, nickName = '阿青') {
  const friend = newPhone()
  await aid(page, 'signIn', { phone: friend })
  await aid(page, 'changeAccount', { phone: friend, nickName })
  await aid(page, 'befriend', { phones: [phone, friend] })
  await aid(page, 'say', { from: friend, to: phone, text })
}

/** Signs a person in before the app starts; an unknown number is registered. */
export async function signIn(page: Page, phone: string = samplePhones.manager) {
  const tokens = await aid(page, 'signIn', { phone })
  await page.goto('/favicon.svg')
  await page.evaluate((tokens) => {
    for (const [key, value] of Object.entries(tokens)) localStorage.setItem(key, JSON.stringify(value))
  }, tokens)
}

/** Sends the app to the background, or brings it back. */
export const showApp = (page: Page, isShown: boolean) =>
  page.evaluate((isShown) => {
    Object.defineProperty(document, 'hidden', { value: !isShown, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isShown)

/** Opens a page as one within the app would: most pages take no parameters from the browser's address. */
export async function openPage(page: Page, url: string) {
  await page.goto('/favicon.svg')
  await page.evaluate((url) => {
    sessionStorage.clear()
    history.replaceState({ position: 1 }, '', url)
  }, url)
  await page.reload()
}

/** Goes back from the page itself: while a dialog is open, Back closes that. */
export async function leave(page: Page) {
  await expect(topScreen(page).getByRole('dialog')).toHaveCount(0)
  await page.goBack()
}

interface Finger {
  x: number
  y: number
  id?: number
}

/** Waits until the page on top takes taps: once the splash screen is gone, a new page after a moment. */
export async function settled(page: Page) {
  await expect(page.locator('#splash')).toHaveCount(0)
  await topScreen(page).evaluate((frame) => {
    const moving = [frame, frame.querySelector('.shield')]
    const ends = frame
      .getAnimations({ subtree: true })
      .filter(({ effect }) => moving.includes((effect as KeyframeEffect).target))
      .map((animation) => animation.finished.catch(() => {}))
    // On a page that is covered meanwhile nothing ends.
    return Promise.race([Promise.all(ends), new Promise((resolve) => setTimeout(resolve, 1000))])
  })
}

/** Taps something in the web page that a page shows. */
export async function tapInWeb(page: Page, name: string) {
  const web = topScreen(page).frameLocator('iframe')
  const target = web.getByText(name, { exact: true }).or(web.getByLabel(name))
  await target.waitFor()
  await settled(page)
  await target.click()
}

/** Gives a way to put fingers on the page, to move them and to lift them. */
export async function fingers(page: Page) {
  await settled(page)
  const client = await page.context().newCDPSession(page)
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Finger[] = []) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints })
}

/** Lets a finger rest on something. */
export async function press(page: Page, element: Locator, time = 600) {
  // The page with the element may still be on its way, or a dialog over it that waits for an answer.
  // Looked for anew each time: the page below may have had one of the same name.
  const isFree = () => expect(() => element.click({ trial: true, timeout: 1000 })).toPass()
  await isFree()
  const touch = await fingers(page)
  // What has just come may announce itself above it.
  await isFree()
  const { x, y } = (await element.boundingBox())!
  await touch('touchStart', [{ x: x + 20, y: y + 15 }])
  await page.waitForTimeout(time)
  await touch('touchEnd')
}

/** Taps what opens the phone's chooser, and picks a file. */
export async function pick(page: Page, button: Locator, file: Parameters<FileChooser['setFiles']>[0]) {
  const chooser = page.waitForEvent('filechooser')
  await button.click()
  await (await chooser).setFiles(file)
}

/** A photo of 1000 x 1000 pixels that takes 3 MB. */
export function largePhoto(name: string) {
  const buffer = Buffer.alloc(54 + 3_000_000, 120)
  buffer.fill(0, 0, 54).write('BM')
  for (const [place, value] of [
    [2, buffer.length],
    [10, 54],
    [14, 40],
    [18, 1000],
    [22, 1000],
  ] as const)
    buffer.writeUInt32LE(value, place)
  buffer.writeUInt16LE(1, 26)
  buffer.writeUInt16LE(24, 28)
  return { name, mimeType: 'image/jpeg', buffer }
}

/**
 * Has the test answer the next call of a path, or several. The route stays: taking it away at that moment, as `times` does,
 * would keep the browser for ever from what the app asks next.
 */
export async function answerNext(
  page: Page,
  path: string,
  answer: (route: Route) => Promise<void>,
  calls = 1,
) {
  let answered = 0
  await page.route(`**/${path}`, (route) => (answered++ < calls ? answer(route) : route.fallback()))
}

/** The next calls of a path find no network: for a change two, since the phone repeats it by itself. */
export const cutOff = (page: Page, path: string, calls: number) =>
  answerNext(page, path, (route) => route.abort(), calls)

/** The server does what the next call of a path asks, but its answer is lost. So is a change that the phone repeats at once. */
export async function loseAnswer(page: Page, path: string) {
  const lost: string[] = []
  await page.route(`**/${path}`, async (route) => {
    const id = route.request().headers()['request-id']!
    if (lost.length && (lost.length > 1 || lost[0] !== id)) return route.fallback()
    lost.push(id)
    if (lost.length === 1) await route.fetch()
    await route.abort()
  })
}

/** Holds back what the server answers to the next call of a path, until the test lets it go. */
export async function holdBack(page: Page, path: string) {
  let letGo = () => {}
  const held = new Promise<void>((resolve) => (letGo = resolve))
  let answer = () => {}
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await answerNext(page, path, async (route) => {
    const response = await route.fetch()
    answer()
    await held
    await route.fulfill({ response })
  })
  return { answered, letGo }
}
