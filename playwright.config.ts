import { defineConfig } from '@playwright/test'
import { findLightChromium } from './scripts/chromium.js'

const port = Number(process.env.E2E_PORT ?? 8090)

export default defineConfig({
  testDir: 'e2e',
  outputDir: `test-results/${port}`,
  fullyParallel: true,
  workers: '75%',
  // Each step has an end of its own; a long way on three phones may need many.
  timeout: 120_000,
  expect: { timeout: 20_000, toPass: { timeout: 20_000 } },
  forbidOnly: !!process.env.CI,
  reporter: process.env.CI ? 'line' : 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    actionTimeout: 20_000,
    navigationTimeout: 20_000,
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    serviceWorkers: 'block',
    launchOptions: { executablePath: findLightChromium() },
    trace: 'retain-on-failure',
  },
  webServer: {
    command: 'npx vite build --mode e2e --logLevel error && npx tsx server/main.ts',
    env: { PORT: String(port), CLIENT: 'dist/e2e', DATA: '', TEST_AIDS: '1', REVIEW_SECONDS: '2' },
    url: `http://localhost:${port}`,
    reuseExistingServer: !process.env.CI,
    timeout: 300_000,
  },
})
