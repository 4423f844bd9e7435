import { shallowRef } from 'vue'

export interface Banner {
  title: string
  content: string
  /** Given back when the banner is tapped. */
  payload: string
}

/** A notification over the pages, where the browser shows none; the app's frame draws it. */
export const shownBanner = shallowRef<Banner>()
