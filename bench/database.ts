import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { build, preview } from 'vite'
import { findChromium } from '../scripts/chromium.js'
import type { chatWorkload } from './chat/workload'
import { nativeWorkload } from './chat/native'

declare const window: Window & { run(): ReturnType<typeof chatWorkload> }

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const round = (value: number) => Math.round(value * 100) / 100

/** The chat workload on the app's databases, in a browser. */
async function browserWorkload() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const site = {
    configFile: false,
    root: here('chat'),
    logLevel: 'error',
    resolve: { alias: { '@': here('../src') } },
    worker: { format: 'es' },
    build: { outDir: join(folder, 'site') },
    preview: { port: 0 },
  } as const
  await build(site)
  const server = await preview(site)
  // Only a browser with a profile keeps private files on the disk.
  const browser = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: findChromium(),
  })
  try {
    const page = await browser.newPage()
    await page.goto(server.resolvedUrls!.local[0]!)
    return await page.evaluate(() => window.run())
  } finally {
    await browser.close()
    await server.close()
    rmSync(folder, { recursive: true })
  }
}

export const database = {
  names: ['database-search', 'database-newest', 'database-write', 'database-message'],
  async run() {
    const [ours, native] = [await browserWorkload(), await nativeWorkload()]
    return (['search', 'newest', 'write', 'message'] as const).map((figure) => ({
      name: `database-${figure}`,
      median: round(ours[figure]),
      unit: 'ms',
      baseline: round(native[figure]),
    }))
  },
}
