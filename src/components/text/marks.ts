/** What may mark words within a line. */
export const wordMarks = ['span', 'b', 'strong', 'i', 'em', 'u']

const otherwise = new RegExp(`<(?!/?(?:${wordMarks.join('|')})\\b[^<>]*>)`, 'gi')

/** Any `<` that begins no mark is one that a person typed in a name. */
export const keepTyped = (text: string) => text.replace(otherwise, '&lt;')
