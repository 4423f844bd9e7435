import type { LetterGroup } from '@contract/contacts'

const chinese = new Intl.Collator('zh-CN')
/** For each letter the first character whose pinyin begins with it. */
const firsts = '阿A八B嚓C咑D妸E发F旮G铪H丌J咔K垃L妈M拏N噢O妑P七Q呥R仨S他T屲W夕X丫Y帀Z'.match(/../gu)!

/** The index letter of a name; "Z1" for all that is neither Chinese nor Latin. */
export function letterOf(name: string) {
  const first = name.trim().charAt(0)
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  if (!/\p{Script=Han}/u.test(first)) return 'Z1'
  return firsts.findLast((pair) => chinese.compare(first, pair.charAt(0)) >= 0)?.charAt(1) ?? 'Z1'
}

/** Entries below their letters, all in the order of a Chinese address book. */
export function byLetter<Entry>(entries: Entry[], nameOf: (entry: Entry) => string): LetterGroup<Entry>[] {
  const groups = new Map<string, Entry[]>()
  for (const entry of entries.toSorted((a, b) => chinese.compare(nameOf(a), nameOf(b)))) {
    const letter = letterOf(nameOf(entry))
    groups.set(letter, [...(groups.get(letter) ?? []), entry])
  }
  return [...groups]
    .map(([letter, list]) => ({ letter, list }))
    .sort((a, b) => (a.letter < b.letter ? -1 : 1))
}
