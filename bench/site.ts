import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type BrowserContextOptions, type Page } from '@playwright/test'
import { build, preview } from 'vite'
import { ownServer } from '../e2e/own-server'
import { findChromium } from '../scripts/chromium.js'

/** Builds the app for tests, and serves it with a server of its own. */
export async function serveApp() {
  await build({ mode: 'e2e', build: { outDir: 'dist/bench' }, logLevel: 'error' })
  return ownServer('dist/bench')
}

/**
 * Runs something on a phone with a browser of its own. Only one with a profile keeps private files on the disk, and does
 * not fetch the app's icon anew with every page.
 */
export async function onPhone<Result>(
  url: string,
  run: (page: Page) => Promise<Result>,
  options: BrowserContextOptions = {},
) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const context = await chromium.launchPersistentContext(folder, {
    executablePath: findChromium(),
    baseURL: url,
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    serviceWorkers: 'block',
    ...options,
  })
  try {
    return await run(await context.newPage())
  } finally {
    await context.close()
    rmSync(folder, { recursive: true })
  }
}

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Runs something in the page of `bench/chat/`, in a browser that keeps its databases on the disk. */
export async function onChatPage<Result>(run: (page: Page) => Promise<Result>) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const site = {
    configFile: false,
    root: here('chat'),
    logLevel: 'error',
    resolve: { alias: { '@contract': here('../contract'), '@rules': here('../rules'), '@': here('../src') } },
    worker: { format: 'es' },
    build: { outDir: join(folder, 'site') },
    preview: { port: 0 },
  } as const
  await build(site)
  const server = await preview(site)
  try {
    return await onPhone(server.resolvedUrls!.local[0]!, async (page) => {
      await page.goto('/')
      return run(page)
    })
  } finally {
    await server.close()
    rmSync(folder, { recursive: true })
  }
}
