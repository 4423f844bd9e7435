import { shallowRef } from 'vue'

interface ToastOptions {
  title: string
  icon?: 'none' | 'success'
  position?: 'top' | 'center' | 'bottom'
  duration?: number
}

/** The toast that stands over all pages; the app's frame draws it. */
export const shownToast = shallowRef<ToastOptions>()
let timer: ReturnType<typeof setTimeout> | undefined

/** A short text over whatever page is shown. Gives a way to take it back. */
export function toast(title: string, options: Partial<ToastOptions> = {}) {
  const shown = { title, icon: 'none' as const, position: 'bottom' as const, duration: 4000, ...options }
  clearTimeout(timer)
  shownToast.value = shown
  timer = setTimeout(() => (shownToast.value = undefined), shown.duration)
  return () => {
    if (shownToast.value === shown) shownToast.value = undefined
  }
}

export const shortToast = {
  toast: (title: string, duration = 1000, success = false) =>
    toast(title, { duration, position: 'center', icon: success ? 'success' : 'none' }),
}
