import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'

const named = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g
const folder = (name: string) => name.replace(/\B[A-Z]/g, '-$&').toLowerCase()

/** A part imported from `vant` brings its styles along. */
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
})
