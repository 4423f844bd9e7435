import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'

/** The Chromium to test with: the one named by CHROMIUM, Playwright's own, or the system's. */
export function findChromium() {
  const places = [
    process.env.CHROMIUM,
    chromium.executablePath(),
    '/usr/bin/chromium',
    '/usr/bin/chromium-browser',
    '/usr/bin/google-chrome',
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ]
  return places.find((place) => place && existsSync(place))
}
