import { createHash } from 'node:crypto'
import { readdirSync } from 'node:fs'
import { join, relative } from 'node:path'
import { build, type Plugin } from 'vite'

const source = 'src/service-worker/worker.ts'

/**
 * Large, and fetched only by the phone that has a film to change or a picture to search for codes, or whose owner reads a
 * guide; or the version, of which the server may have a newer one.
 */
const isLeftOut = (address: string) =>
  /^\/(assets\/(film|zxing_reader)-|static\/guide\/|version\.json$)/.test(address)

/** Every file of a folder, told as an address. */
const addresses = (folder: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => '/' + relative(folder, join(entry.parentPath, entry.name)).replaceAll('\\', '/'))

/** Builds the service worker once all other files are written, with the list of them. */
export const serviceWorker = (): Plugin => {
  let outDir = ''
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved: (config) => void (outDir = config.build.outDir),
    async writeBundle(_, bundle) {
      const names = Object.keys(bundle).map((name) => `/${name}`)
      const files = addresses('public')
        .concat(names)
        .filter((address) => !isLeftOut(address))
      const contents = Object.values(bundle).map((file) => (file.type === 'chunk' ? file.code : file.source))
      const hash = createHash('sha256')
      for (const content of contents) hash.update(content)
      const version = hash.digest('hex').slice(0, 12)
      await build({
        configFile: false,
        publicDir: false,
        logLevel: 'error',
        define: { BUILD: JSON.stringify({ version, files }) },
        build: {
          outDir,
          emptyOutDir: false,
          lib: { entry: source, formats: ['es'], fileName: () => 'service-worker.js' },
        },
      })
    },
  }
}
