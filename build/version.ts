import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/** The build says which version it is: phones that run an older one are offered it. */
export const version = (): Plugin => ({
  name: 'version',
  apply: 'build',
  generateBundle() {
    const fileName = 'version.json'
    this.emitFile({ type: 'asset', fileName, source: readFileSync(fileName) })
  },
})
