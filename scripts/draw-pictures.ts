// Draws the pictures of the client and of the sample data anew:
//   npx tsx scripts/draw-pictures.ts [part of a path]
// `scripts/pictures/PATH.svg` becomes `PATH`, a PNG or JPEG as large as the drawing says.
import { chromium } from '@playwright/test'
import { mkdirSync, readFileSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { findChromium } from './chromium.js'

const sources = 'scripts/pictures'
const wanted = process.argv[2] ?? ''

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()

async function draw(target: string, svg: string) {
  const [width, height] = ['width', 'height'].map((side) => Number(svg.match(`<svg[^>]* ${side}="(\\d+)"`)?.[1]))
  await page.setViewportSize({ width: width!, height: height! })
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`)
  mkdirSync(path.dirname(target), { recursive: true })
  await page.screenshot({
    path: target,
    omitBackground: true,
    ...(target.endsWith('.jpg') && { type: 'jpeg', quality: 85 }),
  })
  console.log(target)
}

for (const source of readdirSync(sources, { recursive: true, encoding: 'utf8' })) {
  const target = source.replace(/\.svg$/, '')
  if (target !== source && target.includes(wanted))
    await draw(target, readFileSync(path.join(sources, source), 'utf8'))
}

await browser.close()
