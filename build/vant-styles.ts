import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'

const named = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g
const folder = (name: string) => name.replace(/\B[A-Z]/g, '-$&').toLowerCase()

/** The font of icons, and the outside address that browsers would turn to without it. */
const font = /url\(data:font\/woff2[^,]*,([^)]+)\)\s*format\("woff2"\),\s*url\([^)]+\)\s*format\("woff"\)/g

/** A part imported from `vant` brings its styles along. Their font of icons becomes a file, fetched once an icon is drawn. */
export const vantStyles = (): Plugin => ({
  name: 'vant-styles',
  enforce: 'post',
  transform(code, id) {
    if (id.includes('node_modules') || !code.includes('vant')) return
    const parts = [...code.matchAll(named)].flatMap((match) =>
      match[1]!.split(',').map((part) => part.trim().split(/\s/)[0]!),
    )
    const styles = parts
      .filter(Boolean)
      .map((part) => `vant/es/${folder(part)}/style/index`)
      .filter((style) => existsSync(`node_modules/${style}.mjs`))
    if (styles.length) return { code: code + styles.map((s) => `\nimport '${s}'`).join(''), map: null }
  },
  generateBundle(_, bundle) {
    const file = (_: string, data: string) => {
      const source = Buffer.from(data, 'base64')
      return `url(/${this.getFileName(this.emitFile({ type: 'asset', name: 'icons.woff2', source }))}) format("woff2")`
    }
    for (const style of Object.values(bundle))
      if (style.type === 'asset' && style.fileName.endsWith('.css'))
        style.source = String(style.source).replace(font, file)
  },
})
