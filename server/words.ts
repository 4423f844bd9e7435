import { schema, sql } from './database'

const runs = /\p{Script=Han}+|((?!\p{Script=Han})[\p{L}\p{N}])+/gu
const runsIn = (text: string) => text.toLowerCase().match(runs) ?? []
/** Nobody types more to find something. */
const longest = 60
const isChinese = (run: string) => /^\p{Script=Han}/u.test(run)

/** Chinese has no blanks, so every two neighbouring characters count as a word. */
function pairsIn(run: string) {
  const characters = [...run]
  return characters.slice(1).map((character, index) => characters[index] + character)
}

/** The words of a text; after them each of its characters, for those who look for one. */
function wordsOf(text: string) {
  const found = runsIn(text)
  const characters = new Set(found.filter(isChinese).flatMap((run) => [...run]))
  return [...found.flatMap((run) => (isChinese(run) ? pairsIn(run) : run)), ...characters].join(' ')
}

/** What records are marked with: all of these, of those in a list any one, in a list within that all again, and so on. */
export type Marks = readonly (string | Marks)[]

/** Marks may hold what a phone has sent. One is a single word: all else finds nothing, and is no part of the question. */
const quoted = (mark: string) => `"${/^\w+$/.test(mark) ? mark : ''}"`

const joined = (marks: Marks, all: boolean): string =>
  marks
    .map((mark) => (typeof mark === 'string' ? quoted(mark) : `(${joined(mark, !all)})`))
    .join(all ? ' AND ' : ' OR ')

/** A word of a keyword: one in letters and digits may go on. */
const wordIn = (run: string) =>
  `words : ${isChinese(run) ? `"${pairsIn(run).join(' ') || run}"` : `"${run}" *`}`

/** Records with these marks and all words of a keyword. In place of a word, one of the marks that `instead` has for it will do. */
export interface Sought {
  keyword: string
  marks: Marks
  instead?: (word: string) => Marks
}

/** What the index is asked for. Signs alone find nothing. */
function matchOf({ keyword, marks, instead = () => [] }: Sought) {
  const words = new Set(runsIn(keyword.slice(0, longest)))
  return [
    ...(marks.length ? [`marks : (${joined(marks, true)})`] : []),
    ...(keyword.trim() && !words.size ? ['words : ""'] : []),
    ...[...words].map((word) => {
      const others = instead(word)
      return others.length ? `(${wordIn(word)} OR marks : (${joined(others, false)}))` : wordIn(word)
    }),
  ].join(' AND ')
}

/** A record as an index has it: a whole number to sort it by, its text, and further words that only the server asks for. */
export interface Placed {
  rank: number
  text: string
  marks: string[]
}

/**
 * Finds records by their words, sorted by their ranks. The numbers in the index begin with the rank, so that a page of
 * any order comes at once, however many records there are.
 */
export function wordIndex(name: string) {
  schema(`CREATE VIRTUAL TABLE IF NOT EXISTS ${name} USING
    fts5(words, marks, content = '', contentless_delete = 1, prefix = '2 3',
      tokenize = 'unicode61 remove_diacritics 0')`)
  const place = '(? << 32 | ?)'
  const without = 'AND rowid & 4294967295 NOT IN (SELECT value FROM json_each(?))'
  return {
    /** Takes a record by its `seq`, in place of what it was `before`; nothing takes it out. */
    set(seq: number, before: Placed | undefined, after: Placed | undefined) {
      if (JSON.stringify(before) === JSON.stringify(after)) return
      if (before) sql(`DELETE FROM ${name} WHERE rowid = ${place}`, before.rank, seq)
      if (after)
        sql(
          `INSERT INTO ${name} (rowid, words, marks) VALUES (${place}, ?, ?)`,
          after.rank,
          seq,
          wordsOf(after.text),
          after.marks.join(' '),
        )
    },
    /** The `seq` of records, without those in `except`. */
    find: (sought: Sought, descending: boolean, limit: number, skip: number, except: number[] = []) =>
      sql<{ seq: number }>(
        `SELECT rowid & 4294967295 AS seq FROM ${name} WHERE ${name} MATCH ? ${without}
          ORDER BY rowid ${descending ? 'DESC' : 'ASC'} LIMIT ? OFFSET ?`,
        matchOf(sought),
        JSON.stringify(except),
        limit,
        skip,
      ).map(({ seq }) => seq),
    count: (sought: Sought, most: number, except: number[] = []) =>
      sql<{ count: number }>(
        `SELECT count(*) AS count FROM (SELECT 1 FROM ${name} WHERE ${name} MATCH ? ${without} LIMIT ?)`,
        matchOf(sought),
        JSON.stringify(except),
        most,
      )[0]!.count,
  }
}
