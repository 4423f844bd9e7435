import './test-phone'
import type { MenuPage } from '@contract/action'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { RouteMeta, RouteRecordRaw } from 'vue-router'
import { routes } from 'vue-router/auto-routes'
import { openDatabase } from '../server/database'
import { orgAppMenuPage } from '../server/menus/organisation'
import { accountAppMenuPage, accountOrderMenuPage } from '../server/menus/personal'
import type { Employee } from '../server/records/organisation/employee'
import { business, type Organisation } from '../server/records/organisation/organisation'

const flatten = (route: RouteRecordRaw, base = ''): { path: string; meta: RouteMeta }[] => {
  const path = route.path.startsWith('/') ? route.path : `${base}/${route.path}`
  const own = route.component ? [{ path, meta: route.meta ?? {} }] : []
  return [...own, ...(route.children ?? []).flatMap((child) => flatten(child, path))]
}
const built = routes.flatMap((route) => flatten(route))
const paths = built.map(({ path }) => path)
const known = new Set(paths)

test('each page is registered once; the seven tabs and the entry page end the stack', () => {
  expect(paths).toHaveLength(known.size)
  // 371 screens, the scanner and what another camera has read, the face check and the payment. One more, for developers, is
  // in the test build alone.
  expect(known.size).toBe(375)
  const flagged = (flag: 'isTabBar' | 'isQuit') => built.filter(({ meta }) => meta[flag]).length
  expect([flagged('isTabBar'), flagged('isQuit')]).toEqual([7, 8])
})

test('whatever names a page names one that can be opened', () => {
  const unknown = ['src', 'server', 'rules'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(ts|vue)$/.test(name) && !name.endsWith('.test.ts'))
      .map((name) => join(folder, name))
      .flatMap((file) => readFileSync(file, 'utf8').match(/(?<=['"`])\/pages\/[\w/-]*\w(?=['"`?])/g) ?? [])
      .filter((path) => !paths.some((page) => page === path || page.startsWith(`${path}/`))),
  )
  expect(unknown).toEqual([])
})

test('every menu entry opens a tab as a tab and a page as a page', () => {
  openDatabase()
  const manager = { mainManager: 1 } as Employee
  const menusOf = (openBusinesses: number[]) =>
    orgAppMenuPage(
      { orgCode: '1', openBusinesses, bank: true, hiddenMenus: [] as string[] } as Organisation,
      manager,
    )
  const all = (menu: MenuPage[]): MenuPage[] => menu.flatMap((entry) => [entry, ...all(entry.children ?? [])])
  const menus = [
    accountAppMenuPage,
    accountOrderMenuPage,
    ...[[], Object.values(business)].flatMap((open) => Object.values(menusOf(open))),
  ]
  const tabs = built.filter(({ meta }) => meta.isTabBar).map(({ path }) => path)
  const wrong = menus.flatMap(all).filter(({ actionEvent }) => {
    const [path] = actionEvent?.actionContent.split('?') ?? []
    return (
      path &&
      (!known.has(path) || actionEvent!.actionType !== (tabs.includes(path) ? 'switchTab' : 'navigateTo'))
    )
  })
  expect(wrong).toEqual([])
})
