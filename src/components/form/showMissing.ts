/** Whether a row or field of a form still waits for what it asks for. */
function isEmpty(row: Element) {
  const field = row.querySelector<HTMLInputElement>('input, textarea')
  return field ? !field.value.trim() : /请?(选择|上传)/.test(row.textContent) && !row.querySelector('img')
}

/** How much of a label stands in a text, in pairs of characters. */
const likeness = (label: string, text: string) =>
  [...label].filter((_, place) => place && text.includes(label.slice(place - 1, place + 1))).length

/** Brings the field into view that a form misses: of those still empty, the one that the words are about. */
export function showMissing(words: string) {
  if (!/^(请|选择)/.test(words)) return
  const rows = [...document.querySelectorAll('.page.top :is(.van-cell, .photo)')]
  const missing = rows
    .filter(isEmpty)
    .map((row) => ({ row, likeness: likeness(row.textContent, words) }))
    .sort((a, b) => b.likeness - a.likeness)
  if (missing[0]?.likeness) missing[0].row.scrollIntoView({ block: 'center' })
}
