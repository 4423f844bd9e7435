import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'
import { routes } from 'vue-router/auto-routes'

/** The pages that nobody has asked for yet, by their path. */
const pages = new Map<string, RouteRecordRaw>()

function list(route: RouteRecordRaw, folder = '') {
  const path = route.path.startsWith('/') ? route.path : `${folder}/${route.path}`
  if (route.component) pages.set(path, { ...route, path, children: [] })
  for (const page of route.children ?? []) list(page, path)
}
for (const route of routes) list(route)

export const router = createRouter({ history: createMemoryHistory(), routes: [] })

// To prepare hundreds of pages takes longer than all else at the start, so each is prepared when it is first asked for.
const { resolve } = router
router.resolve = ((to: string | { path: string }, from?: Parameters<typeof resolve>[1]) => {
  const path = (typeof to === 'string' ? to : to.path).replace(/\/?([?#].*)?$/, '')
  const page = pages.get(path)
  if (page && pages.delete(path)) router.addRoute(page)
  return resolve(to, from)
}) as typeof resolve
