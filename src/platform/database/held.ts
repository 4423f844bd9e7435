import { shallowRef } from 'vue'

/** True while another window of the app holds the databases; work waits until that window is closed. */
export const databaseHeldElsewhere = shallowRef(false)

let held: Promise<void> | undefined

/** Takes the databases for this window, for as long as it lives. */
export function holdDatabases(): Promise<void> {
  held ??= new Promise((resolve) => {
    // Over plain http there are neither locks nor files to share.
    if (!navigator.locks) return resolve()
    // A page that is just being left, as by a reload, still holds them for a moment.
    const notice = setTimeout(() => (databaseHeldElsewhere.value = true), 1000)
    void navigator.locks.request('databases', () => {
      clearTimeout(notice)
      databaseHeldElsewhere.value = false
      resolve()
      return new Promise(() => {})
    })
  })
  return held
}
