const plain = (text: string) => text.replace(/\s/g, '').toLowerCase()

/** Whether what somebody types finds a name, whatever its capitals and blanks. */
export const isFoundBy = (name: string, keyword: string) =>
  !!plain(keyword) && plain(name).includes(plain(keyword))

/** Whether a name stays in a list that a keyword narrows down; without one all do. */
export const passes = (name: string, keyword: string) => !keyword.trim() || isFoundBy(name, keyword)

/** A text cut at each place of a keyword, whatever its capitals; every second part is a hit. */
export const cutAt = (text: string, keyword: string) =>
  keyword ? text.split(new RegExp(`(${keyword.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')})`, 'i')) : [text]
