import { chromium } from '@playwright/test'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, preview } from 'vite'
import { findChromium } from '../scripts/chromium.js'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Builds a module as the app is built and gives what its `run` returns on an otherwise empty page. */
export async function runOnPlainPage(module: string): Promise<any> {
  const outDir = mkdtempSync(join(tmpdir(), 'bench-'))
  const page = `<!doctype html><script type="module" src="/${module}"></script>`
  const config = {
    configFile: false,
    logLevel: 'warn',
    root: here('.'),
    resolve: { alias: { '@rules': here('../rules'), '@': here('../src') } },
    worker: { format: 'es' },
    build: { outDir, emptyOutDir: true, target: 'es2022', rolldownOptions: { input: 'plain.html' } },
    plugins: [
      {
        name: 'plain-page',
        resolveId: (id: string) => (id === 'plain.html' ? here('plain.html') : undefined),
        load: (id: string) => (id === here('plain.html') ? page : undefined),
      },
    ],
  } as const
  await build(config as any)
  const server = await preview({ ...config, preview: { port: 0, host: 'localhost' } } as any)
  const browser = await chromium.launch({ executablePath: findChromium() })
  try {
    const tab = await browser.newPage()
    tab.on('console', (message) => console.error(message.text()))
    await tab.goto(`${server.resolvedUrls!.local[0]}plain.html`)
    return await tab.evaluate(() => (window as any).run())
  } finally {
    await browser.close()
    await server.close()
    rmSync(outDir, { recursive: true })
  }
}
