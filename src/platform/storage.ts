/** The phone's small storage: JSON values by key. A missing key reads as "". */
export const storage = {
  get<Value = unknown>(key: string): Value | '' {
    const text = localStorage.getItem(key)
    if (text === null) return ''
    try {
      return JSON.parse(text)
    } catch {
      return ''
    }
  },
  has: (key: string) => localStorage.getItem(key) !== null,
  /** A full storage is logged and never stops the caller. */
  set(key: string, value: unknown) {
    try {
      localStorage.setItem(key, JSON.stringify(value ?? ''))
    } catch (error) {
      console.error(`could not store ${key}`, error)
    }
  },
  remove: (key: string) => localStorage.removeItem(key),
}
