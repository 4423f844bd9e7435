import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/** The splash screen is drawn at once: its picture stands in the document, and the styles come after it. */
export const splash = (): Plugin => ({
  name: 'splash',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const styles = html.match(/ *<link rel="stylesheet".*>\n/g) ?? []
      const picture = encodeURIComponent(readFileSync('public/favicon.svg', 'utf8'))
      return styles
        .reduce((rest, style) => rest.replace(style, ''), html)
        .replace('src="/favicon.svg"', `src="data:image/svg+xml,${picture}"`)
        .replace('  </body>', `${styles.join('')}  </body>`)
    },
  },
})
