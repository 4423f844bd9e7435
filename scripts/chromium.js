import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'

/** The whole Chromium: the one named by CHROMIUM, Playwright's own, or the system's. */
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

const shell = '/usr/bin/chromium-headless-shell'
/** Playwright keeps one beside its Chromium, and starts it where no other is named. */
const ownShell = chromium.executablePath().replace(/chromium-(\d+).*/, 'chromium_headless_shell-$1')

/** One without windows, where there is one: it needs a third of the processor, but shows no notifications. */
export function findLightChromium() {
  if (!process.env.CHROMIUM && existsSync(shell)) return shell
  return !process.env.CHROMIUM && existsSync(ownShell) ? undefined : findChromium()
}
