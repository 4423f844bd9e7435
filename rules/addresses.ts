type Value = string | number | boolean | null | undefined

/**
 * Adds parameters to a page's route or a web address, missing ones left out. Values are encoded here and nowhere
 * else, so hand them over as they are.
 */
export function withQuery(url: string, params: Record<string, Value>) {
  const query = Object.entries(params)
    .filter(([, value]) => value != null)
    .map((entry) => entry.map((part) => encodeURIComponent(String(part))).join('='))
  return url + (url.indexOf('?') > 0 ? '&' : '?') + query.join('&')
}

type Id = string | number | null | undefined

/** Whether two ids are the same, compared as text. A missing or empty id equals nothing, not even another one. */
export const same = (a: Id, b: Id) => a != null && b != null && a !== '' && String(a) === String(b)

/** Whether an address from outside may be opened. */
export const isWebAddress = (text: string) => /^https?:\/\/[^\s/\\?#]/i.test(text)

/** The file name at the end of a path from outside; empty when there is none. */
export function lastPart(path: string) {
  const name = path.split(/[\\/]/).pop()!
  return name === '.' || name === '..' ? '' : name
}

/**
 * Runs a function of the table that is called by text: "init", "init()" or "refreshOrder('A1')"; the argument may
 * also be given apart. Tells whether the table has it. The text is only read, never evaluated.
 */
export function runNamed(table: object, call: string, argument?: string) {
  const [, name = '', , quoted] = /^([\w$]+)(?:\((?:(['"])([^'"]*)\2)?\))?$/.exec(call.trim()) ?? []
  const method = Object.hasOwn(table, name) && table[name as keyof typeof table]
  if (typeof method !== 'function') return false
  ;(method as (argument?: string) => unknown)(argument ?? quoted)
  return true
}
