// An app without content, made of the packages that Vemo's sign-in is made of: what the packages alone cost.
import { createPinia } from 'pinia'
import { Button, Cell, Field, List, Loading, Popup, PullRefresh } from 'vant'
import { createApp, h, KeepAlive, nextTick, type Component } from 'vue'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'
import { measured } from '../walk'

const parts = [Button, Cell, Field, List, Loading, Popup, PullRefresh]
const empty = { render: () => h('div', '空') }
const rows = {
  render: () =>
    h(
      'ul',
      Array.from({ length: 400 }, (_, row) => h('li', `第${row}行`)),
    ),
}

const router = createRouter({
  history: createWebHashHistory(),
  routes: [
    { path: '/', component: rows },
    { path: '/empty', component: empty },
    // As many as Vemo has.
    ...Array.from({ length: 374 }, (_, page) => ({
      path: `/pages/${page}`,
      component: () => import('./page'),
    })),
  ],
})
const app = createApp({
  render: () =>
    h(RouterView, null, {
      default: ({ Component }: { Component: Component }) => h(KeepAlive, null, [h(Component)]),
    }),
})
parts.forEach((part) => app.use(part))
app.use(createPinia()).use(router).mount('#app')

async function back() {
  const arrived = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  router.back()
  await arrived
  await nextTick()
}
Object.assign(
  window,
  measured(async () => (await router.push('/empty'), nextTick()), back),
)
