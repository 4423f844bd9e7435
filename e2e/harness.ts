import { test as base, type Locator, type Page } from '@playwright/test'

interface Fixtures {
  /** The page on top; covered pages stay in the document. */
  top: Locator
}

export const topScreen = (page: Page) => page.locator('.page:not([inert])')

export const test = base.extend<Fixtures>({
  top: async ({ page }, use) => use(topScreen(page)),
})
export { expect } from '@playwright/test'
