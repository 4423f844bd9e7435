import { createMemoryHistory, createRouter, type LocationQuery, type RouteRecordRaw } from 'vue-router'
import Login from './pages/login/login.vue'

const loginPath = '/pages/login/login'

/** The pages that nobody has asked for yet, by their path. */
const pages = new Map<string, RouteRecordRaw>()

function list(route: RouteRecordRaw, folder = '') {
  const path = route.path.startsWith('/') ? route.path : `${folder}/${route.path}`
  if (route.component && path !== loginPath) pages.set(path, { ...route, path, children: [] })
  for (const page of route.children ?? []) list(page, path)
}

// What other pages say in their `definePage` stands here for the sign-in page, which is there before the list of them.
const router = createRouter({
  history: createMemoryHistory(),
  routes: [{ path: loginPath, component: Login, meta: { title: '登录', background: '#fff' } }],
})

let listing: Promise<void> | undefined
/** Who signs in has no use yet for the long list of all other pages. */
const listAll = () =>
  (listing ??= import('vue-router/auto-routes').then(
    ({ routes }) => routes.forEach((route) => list(route)),
    () => (listing = undefined),
  ))

/** What an address names; without a match where there is no such page, or the list of them does not come. */
export async function findPage(to: string | { path: string; query: LocationQuery }) {
  const path = (typeof to === 'string' ? to : to.path).replace(/\/?([?#].*)?$/, '')
  if (path && path !== loginPath) await listAll()
  // To prepare hundreds of pages takes longer than all else at the start, so each is prepared when it is first asked for.
  const page = pages.get(path)
  if (page && pages.delete(path)) router.addRoute(page)
  return router.resolve(to)
}
