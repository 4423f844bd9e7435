import { createMemoryHistory, createRouter } from 'vue-router'
import { routes } from 'vue-router/auto-routes'
import { pagesToCome, tabsToCome } from './pages-to-come/list'

const toCome = (isTabBar: boolean) => (path: string) => ({
  path,
  component: () => import('./pages-to-come/PageToCome.vue'),
  meta: isTabBar ? { isTabBar, isQuit: true } : {},
})

export const router = createRouter({
  history: createMemoryHistory(),
  routes: [...routes, ...tabsToCome.map(toCome(true)), ...pagesToCome.map(toCome(false))],
})
