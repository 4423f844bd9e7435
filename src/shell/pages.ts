import { runNamed, withQuery } from '@rules/addresses'
import { navigateTo, pagesOf, redirectTo, switchTab } from '@/platform/pages/stack'

/**
 * Calls a method of every open page of a route, the lowest first, so that the visible one is never stale. The method
 * is a name, or a call with one quoted text: "refreshOrder('A1')".
 */
export function execPageMethod(pagePath: string, methodName = 'reloadData()', argument?: string) {
  if (!pagePath) return
  for (const page of pagesOf(pagePath.replace(/^\/?/, '/'))) {
    try {
      if (!runNamed(page.exposed, methodName, argument)) throw new Error(`${page.path} has no ${methodName}`)
    } catch (error) {
      console.warn('执行页面方法错误', error)
    }
  }
}

export interface ExplorerOptions {
  url: string
  allowPlus?: boolean
  allowScale?: boolean
  openProgress?: boolean
  showStatusBar?: boolean
  progressColor?: string
  /** The page gets a bar with a title and a close button. */
  showNavigationBar?: boolean
  /** Says from where the page comes, as it does where a link from outside has opened it. */
  showOrigin?: boolean
}

const explorerDefaults = {
  url: '',
  allowPlus: true,
  allowScale: false,
  openProgress: true,
  showStatusBar: false,
  progressColor: '#FF3333',
}

/** Opens a web page inside the app; `params` are added to its address. */
export function explorerTo(options: ExplorerOptions, params?: Record<string, string | number>) {
  const all = { ...explorerDefaults, ...options }
  if (params) all.url = withQuery(all.url, params)
  const page = options.showNavigationBar ? 'explorer_page_navi' : 'explorer_page'
  return navigateTo(withQuery(`/pages/open/${page}`, all))
}

/** Closes the open pages, and opens another one that leads back to the home page. */
export async function openOverHome(url: string) {
  await switchTab('/pages/index/index')
  await navigateTo(url)
}

/** Replaces the page by a plain text with a title. */
export const openTipPage = (title: string, content: string) =>
  redirectTo(withQuery('/pages/open/public_tip', { title, content }))
