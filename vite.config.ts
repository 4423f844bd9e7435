import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import VueRouter from 'vue-router/vite'
import { defineConfig } from 'vitest/config'
import { asks } from './build/asks.ts'
import { serviceWorker } from './build/service-worker.ts'
import { splash } from './build/splash.ts'
import { upx } from './build/upx.ts'
import { vantStyles } from './build/vant-styles.ts'
import { version } from './build/version.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/**
 * Every file costs a slow line a moment. One file has all that signing in takes, one what the home page adds, one the
 * blocks that further pages share; each page brings the rest.
 */
const files = [
  { name: 'app', tags: ['$initial' as const], priority: 2 },
  {
    name: 'home',
    test: /src\/(pages\/index\/index\.vue|signed-in\.ts|components\/page\/PullDown\.vue)/,
    priority: 1,
  },
  { name: 'blocks', test: /src\/(components|platform|shell|store)\/|node_modules\/vant\//, minShareCount: 3 },
]

// `--mode e2e` adds the pages on which single building blocks are tried in the browser tests.
export default defineConfig(({ mode }) => ({
  plugins: [
    VueRouter({
      routesFolder: [
        { src: 'src/pages', path: 'pages/' },
        ...(mode === 'e2e' ? [{ src: 'e2e/pages', path: 'e2e/' }] : []),
      ],
      dts: false,
      importMode: (file) => (file.endsWith('/pages/login/login.vue') ? 'sync' : 'async'),
      caseSensitive: true,
    }),
    vue(),
    vantStyles(),
    splash(),
    version(),
    serviceWorker(),
    asks(),
  ],
  resolve: { alias: { '@contract': here('contract'), '@rules': here('rules'), '@': here('src') } },
  css: { postcss: { plugins: [upx()] } },
  build: {
    outDir: mode === 'e2e' ? 'dist/e2e' : 'dist/client',
    target: 'es2022',
    rolldownOptions: { output: { codeSplitting: { groups: files } } },
  },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es' },
  test: {
    include: ['{contract,rules,server,src,build}/**/*.test.ts'],
    // What a busy machine does late is done all the same.
    testTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
  },
}))
