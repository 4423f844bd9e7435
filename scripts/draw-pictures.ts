// Draws the pictures of the client and of the sample data anew:
//   npx tsx scripts/draw-pictures.ts [part of a path]
// `scripts/pictures/PATH.svg` becomes `PATH`, a PNG or JPEG as large as the drawing says.
// Pictures that show just an icon or the app's mark are listed here.
import { chromium } from '@playwright/test'
import { mkdirSync, readFileSync, readdirSync } from 'node:fs'
import path from 'node:path'
import basic from '../src/components/icon/basic.ts'
import more from '../src/components/icon/more.ts'
import { companies } from '../server/seed/companies.ts'
import { findChromium } from './chromium.js'

const text = '#333333'
const red = '#ff3b30'
const icons: [target: string, icon: keyof typeof basic | keyof typeof more, color: string, tile?: string][] =
  [
    ['tabbar/home', 'home', text],
    ['tabbar/home_select', 'home', red],
    ['tabbar/maillist', 'contacts', text],
    ['tabbar/maillist_select', 'contacts', red],
    ['tabbar/wo', 'user', text],
    ['tabbar/wo_select', 'user', red],
    ['icon/i-home', 'home', text],
    ['icon/i-xiaoxi', 'message', text],
    ['icon/topmore/ewm-01', 'qr-code', text],
    ['icon/topmore/sys', 'scan', text],
    ['icon/topmore/tjhy', 'user-plus', text],
    ['icon/topmore/tjtd', 'building', text],
    ['icon/topmore/fengx', 'share', text],
    ['icon/wx_logo01', 'wechat', 'white', '<circle cx="12" cy="12" r="12" fill="#2bb673" />'],
    ['icon/xl_logo01', 'eye', 'white', '<circle cx="12" cy="12" r="12" fill="#f2713c" />'],
    ['icon/qq_logo01', 'message', 'white', '<circle cx="12" cy="12" r="12" fill="#35a7ee" />'],
    ['icon/zfb_logo01', 'finance', 'white', '<circle cx="12" cy="12" r="12" fill="#2f6fec" />'],
    ['icon_tz-xt', 'bell', 'white', '<rect width="24" height="24" fill="#ff6a55" />'],
  ]

function iconPicture(icon: (typeof icons)[number][1], color: string, tile = '') {
  const size = tile ? 192 : 96
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 24 24">${tile}
    <path d="${{ ...basic, ...more }[icon]}" fill="none" stroke="${color}" stroke-width="1.75"
      stroke-linecap="round" stroke-linejoin="round" ${tile && 'transform="translate(4.5 4.5) scale(.625)"'} /></svg>`
}

/** Phones that cut the mark to a shape of their own get it without round corners. */
const mark = (size: number, round: boolean) =>
  readFileSync('public/favicon.svg', 'utf8')
    .replace('width="512" height="512"', `width="${size}" height="${size}"`)
    .replace(/ rx="\d+"/, round ? '$&' : '')

/** The first character of a company's name. */
const logo = (name: string, index: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="144" height="144">
    <rect width="144" height="144" fill="hsl(${(index * 67) % 360} 42% 40%)" />
    <text x="72" y="98" font-size="72" font-weight="600" text-anchor="middle" fill="white">${name[0]}</text></svg>`

const drawn = 'scripts/pictures'
const pictures = new Map(
  readdirSync(drawn, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.svg'))
    .map((file) => [file.slice(0, -'.svg'.length), readFileSync(path.join(drawn, file), 'utf8')]),
)
for (const [target, ...drawing] of icons) pictures.set(`public/static/${target}.png`, iconPicture(...drawing))
pictures.set('public/icon-192.png', mark(192, true))
pictures.set('public/icon-512.png', mark(512, true))
pictures.set('public/icon-maskable-512.png', mark(512, false))
pictures.set('public/apple-touch-icon.png', mark(180, false))

for (const [index, [name]] of companies.entries())
  pictures.set(`server/seed/pictures/company-${String(index + 1).padStart(2, '0')}.png`, logo(name, index))
pictures.set('server/seed/pictures/app-download.png', pictures.get('public/static/download-app02.png')!)

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const [target, svg] of pictures) {
  if (!target.includes(process.argv[2] ?? '')) continue
  const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(svg)!
  await page.setViewportSize({ width: Number(width), height: Number(height) })
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`)
  mkdirSync(path.dirname(target), { recursive: true })
  await page.screenshot({
    path: target,
    omitBackground: true,
    ...(target.endsWith('.jpg') && { type: 'jpeg', quality: 85 }),
  })
  console.log(target)
}
await browser.close()
