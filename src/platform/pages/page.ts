import { reactive, type Component } from 'vue'
import type { RouteMeta } from 'vue-router'

declare module 'vue-router' {
  /** How a page sits in its window; stands in `definePage` of the page's own file. */
  interface RouteMeta {
    /** Names the page in the browser, and in its bar where it has that. */
    title?: string
    /** One of the seven tab pages: reached by switching tabs, kept alive for good. */
    isTabBar?: boolean
    /** A root of the stack: Back leaves the app. */
    isQuit?: boolean
    /** A bar with the title is drawn around the page, with or without a close button on its right. */
    bar?: 'plain' | 'closable'
    /** The phone's own bar is as dark as the page, its text white. */
    whiteText?: boolean
    pullDown?: 'circle' | 'plain'
    background?: string
    /** The page shrinks to the room above the keyboard. */
    resizes?: boolean
    disableScroll?: boolean
    /** The page below stays visible. */
    transparent?: boolean
    /** The page carries no toast, dialog and loading indicator of its own. */
    bare?: boolean
    /** Query fields that stay out of the address bar. */
    secret?: string[]
    /**
     * Links from outside may hand parameters to the page, which trusts none of them. To other pages they lead only
     * without any, so that nobody else decides what the person sees or confirms there.
     */
    linkable?: boolean
  }
}

export type PageEvent = 'show' | 'hide' | 'pullDown'
type Listener = () => unknown

export interface Page {
  id: number
  /** The address below the server, with its query. */
  url: string
  path: string
  meta: RouteMeta
  /** Its place in the browser's history. */
  position: number
  /** Absent until the page is drawn: after a reload a covered page is drawn when it is shown. */
  component?: Component
  query: Record<string, string>
  /** A record handed over by the page that opened this one. */
  given: unknown
  /** A link from outside has opened the page. */
  linked: boolean
  /** What other pages may call, read and write here by name. */
  exposed: Record<string, unknown>
  listeners: Record<PageEvent, Set<Listener>>
  /** Asked before Back leaves the page, the newest first; true keeps it. */
  backAsks: (() => boolean)[]
}

let made = 0

export const createPage = (page: Pick<Page, 'url' | 'path' | 'meta' | 'position'>): Page =>
  reactive({
    id: ++made,
    component: undefined,
    query: {},
    given: undefined,
    linked: false,
    exposed: {},
    listeners: { show: new Set<Listener>(), hide: new Set<Listener>(), pullDown: new Set<Listener>() },
    backAsks: [],
    ...page,
  })

/** What the page says of itself counts before its `definePage`. */
export const titleOf = ({ exposed, meta }: Page) => (exposed.title as string | undefined) ?? meta.title

/** Ends when all that listen are done. */
export const emit = (page: Page, event: PageEvent) =>
  Promise.allSettled([...page.listeners[event]].map(async (listen) => listen()))

/** Ends when the page comes to the top again. */
export const nextShow = ({ listeners: { show } }: Page) =>
  new Promise<void>((resolve) => {
    const listen = () => {
      show.delete(listen)
      resolve()
    }
    show.add(listen)
  })

/** Back is asked of the page: whatever is open closes, and the page stays. */
export const consumesBack = (page: Page) => [...page.backAsks].reverse().some((ask) => ask())
