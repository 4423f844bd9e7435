import { readdirSync } from 'node:fs'
import { expect, signIn, test } from '../harness'
import { openings } from '../sample-ids'

/** What `e2e/pages/look.vue` hands over. */
declare const window: Window & {
  reLaunch(url: string): Promise<unknown>
  changeIdentity(to: { identityType: 1 | 2 }): void
}

const screens = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!init|cropper|version-upgrade|scanned)\.vue$/.test(file))
  .map((file) => `/pages/${file.replaceAll('\\', '/').replace('.vue', '')}`)
  .sort()
/** Shows every element there is, also those that wait. */
const look = '/e2e/look'

/** Even parts that workers share. */
function parted(all: string[]) {
  const size = Math.ceil(all.length / Math.ceil(all.length / 24))
  return all.flatMap((_, place) => (place % size ? [] : [all.slice(place, place + size)]))
}
for (const part of parted([look, ...screens]))
  test(`screens bear a narrow window with texts 1.4 times as large, from ${part[0]}`, async ({
    page,
    top,
  }) => {
    const openingOf = openings(page)
    await page.setViewportSize({ width: 320, height: 568 })
    let signedIn = ''
    async function be(phone: string) {
      signedIn = phone
      await signIn(page, phone)
      await page.goto(look)
      await expect(page.locator('#splash')).toHaveCount(0)
      await page.addStyleTag({ content: 'body { -webkit-text-size-adjust: 140% !important }' })
    }

    const faults: string[] = []
    const failures: string[] = []
    for (const screen of part) {
      const { phone, employed, ids, after } = await openingOf(screen)
      if (phone !== signedIn) await be(phone)
      for (const route of after ? [after, screen] : [screen])
        await page.evaluate(
          ([url, identityType]) => {
            window.changeIdentity({ identityType })
            return window.reLaunch(url)
          },
          [`${route}?${new URLSearchParams(ids)}`, employed ? 2 : 1] as const,
        )
      // What the server tells is drawn too.
      if (screen !== look) await expect(top.locator('[aria-busy=true]')).toHaveCount(0)
      await page.waitForTimeout(100)
      const found = await top.evaluate((frame) => {
        const body = frame.querySelector('.body')!
        const tooWide = [...frame.querySelectorAll('*')].filter(
          (element) =>
            element === body ||
            (!element.childElementCount &&
              element.textContent?.trim() &&
              element.clientWidth &&
              getComputedStyle(element).overflowX === 'visible'),
        )
        const outside = tooWide.filter((element) => element.scrollWidth > element.clientWidth + 1)
        // Without a type, the one for Back would send the form around it.
        return [...outside, ...frame.querySelectorAll('form button:not([type])')].map(
          (element) => `${element.className} ${element.textContent?.trim().slice(0, 20)}`,
        )
      })
      faults.push(...found.map((fault) => `${screen}: ${fault}`))
      if (screen !== look && (await top.getByText(/^(重试|您没有该操作权限)$/).count())) failures.push(screen)
    }
    expect(faults).toEqual([])
    expect(failures, 'a new page may need a line in sample-ids.ts').toEqual([])
  })
