import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/** The splash screen is drawn at once: its picture stands in the document, and the styles come after it. */
export const splash = (): Plugin => ({
  name: 'splash',
  // The styles of a page overrule those of the app, so they too belong into the body, behind them.
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler: (code) => code.replace('document.head.appendChild', 'document.body.appendChild'),
  },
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
