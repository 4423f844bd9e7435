import type { LetterGroup } from '@contract/contacts'

const chinese = new Intl.Collator('zh-CN')
/** For each letter the first character whose pinyin begins with it. */
const firsts = '阿A八B嚓C咑D妸E发F旮G铪H丌J咔K垃L妈M拏N噢O妑P七Q呥R仨S他T屲W夕X丫Y帀Z'.match(/../gu)!

/** By first character: address books are long, and comparing Chinese is slow. */
const known = new Map<string, string>()

function find(first: string) {
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  if (!/\p{Script=Han}/u.test(first)) return 'Z1'
  return firsts.findLast((pair) => chinese.compare(first, pair.charAt(0)) >= 0)?.charAt(1) ?? 'Z1'
}

/** The index letter of a name; "Z1" for all that is neither Chinese nor Latin. */
export function letterOf(name: string) {
  const first = name.trim().charAt(0)
  const letter = known.get(first) ?? find(first)
  known.set(first, letter)
  return letter
}

/** Entries below their letters, all in the order of a Chinese address book. */
export function byLetter<Entry>(entries: Entry[], nameOf: (entry: Entry) => string): LetterGroup<Entry>[] {
  const groups = new Map<string, Entry[]>()
  for (const entry of entries.toSorted((a, b) => chinese.compare(nameOf(a), nameOf(b)))) {
    const letter = letterOf(nameOf(entry))
    if (!groups.get(letter)?.push(entry)) groups.set(letter, [entry])
  }
  return [...groups]
    .map(([letter, list]) => ({ letter, list }))
    .sort((a, b) => (a.letter < b.letter ? -1 : 1))
}
