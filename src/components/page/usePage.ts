import {
  computed,
  inject,
  onBeforeUnmount,
  provide,
  reactive,
  ref,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import type { ViewedPictures } from '@/components/picture/PictureViewer.vue'
import type { Page, PageEvent } from '@/platform/pages/page'
import * as stack from '@/platform/pages/stack'
import { $actionEvent } from '@/shell/actionEvent'
import { explorerTo, openOverHome, openTipPage } from '@/shell/pages'
import type { Exposed, HandDown } from './exposed'
import type { VemoModalOptions } from './VemoModal.vue'
import type { VemoToastOptions } from './VemoToast.vue'

/** The toast, dialog and loading indicator that a page carries, and the page's own element around them. */
export interface PageElements {
  frame?: HTMLElement | null
  toast?: { open(options: VemoToastOptions): void }
  modal?: { open(options: VemoModalOptions): void; close(): void; confirmClick(): void }
  loading?: { open(title?: string): void; close(): void }
  /** Pictures shown on the whole screen. */
  viewed?: ViewedPictures
}

/** All that leads to other pages. What a page calls of it ends with the page. */
function waysOf(page: Page) {
  const own = stack.callsOf(page)
  return {
    navigateTo: own(stack.navigateTo),
    redirectTo: own(stack.redirectTo),
    navigateBack: own(stack.navigateBack),
    backTo: own(stack.backTo),
    backWith: own(stack.backWith) as HandDown,
    switchTab: own(stack.switchTab),
    reLaunch: own(stack.reLaunch),
    explorerTo: own(explorerTo),
    openTipPage: own(openTipPage),
    openOverHome: own(openOverHome),
    $actionEvent: {
      action: own($actionEvent.action),
      actionByParmas: own($actionEvent.actionByParmas),
    },
  }
}

interface Surroundings {
  page: Page
  ways: ReturnType<typeof waysOf>
  elements: PageElements
  /** Closes each open drawer, sheet, dialog and menu of the page. Back closes the one that was opened last. */
  layers: Map<symbol, () => void>
}

const key: InjectionKey<Surroundings> = Symbol('page')

/** Called by the frame around each page. */
export function providePage(page: Page, elements: PageElements) {
  const layers = reactive(new Map<symbol, () => void>())
  page.backAsks.push(() => {
    const close = [...layers.values()].at(-1)
    close?.()
    return close !== undefined
  })
  provide(key, { page, ways: waysOf(page), elements, layers })
  const layerChanges = ref(0)
  watch(layers, () => layerChanges.value++)
  return { showPop: computed(() => layers.size > 0), layerChanges }
}

/** What a page and every component in it reach of the page around them. */
export function usePage() {
  const { page, ways, elements, layers } = inject(key)!

  function on(event: PageEvent, listener: () => unknown) {
    page.listeners[event].add(listener)
    onBeforeUnmount(() => page.listeners[event].delete(listener))
  }

  return {
    /** The page's route. */
    path: page.path,
    query: page.query,
    /** Where layers are drawn that lie over the whole page: `<Teleport :to="frame">`. */
    frame: computed(() => elements.frame),
    /** The record handed over by the page that opened this one. */
    given: page.given,
    /** A link from outside has opened the page. */
    linked: page.linked,
    /** The person has closed the page: what has come of something since, only a toast can tell. */
    hasLeft: () => !stack.livingPages.value.includes(page),
    ...ways,

    showToast: (options: string | VemoToastOptions) =>
      elements.toast?.open(typeof options === 'string' ? { message: options } : options),
    showModal: (options: VemoModalOptions) => elements.modal?.open(options),
    closeModal: () => elements.modal?.close(),
    /** Does what the confirm button of the page's dialog does, also of the last one that was open. */
    confirmClick: () => elements.modal?.confirmClick(),
    showLoadingGlobal: (title?: string) => elements.loading?.open(title),
    closeLoadingGlobal: () => elements.loading?.close(),
    previewImage: (pictures: ViewedPictures) => (elements.viewed = pictures),
    closeAllPop() {
      elements.modal?.close()
      elements.loading?.close()
    },
    /** Something lies over the page: Back closes that first. */
    showPop: computed(() => layers.size > 0),

    /** Each time the page comes to the top, the first time too. */
    onShow: (listener: () => void) => on('show', listener),
    onHide: (listener: () => void) => on('hide', listener),
    /** The person pulled the page down; the indicator turns until the promise ends. */
    onPullDown: (listener: () => unknown) => on('pullDown', listener),
    /** Each time the person goes Back, whatever that closes. */
    onBackPress(listener: () => void) {
      const hear = () => {
        listener()
        return false
      }
      page.backAsks.push(hear)
      onBeforeUnmount(() => page.backAsks.splice(page.backAsks.indexOf(hear), 1))
    },
    /** Asked when Back would leave the page; true keeps it. */
    onBack(ask: () => boolean) {
      page.backAsks.unshift(ask)
      onBeforeUnmount(() => page.backAsks.splice(page.backAsks.indexOf(ask), 1))
    },
    /** Makes methods and fields of the page known to other pages by name. */
    expose: (members: Exposed) => void Object.assign(page.exposed, members),
  }
}

/** Registers something that opens over the page: Back closes it and keeps the page. */
export function useLayer(open: Readonly<Ref<boolean>>, close: () => void) {
  const { layers } = inject(key)!
  const id = Symbol('layer')
  watch(open, (isOpen) => (isOpen ? layers.set(id, close) : layers.delete(id)), {
    immediate: true,
    flush: 'sync',
  })
  onBeforeUnmount(() => layers.delete(id))
}
