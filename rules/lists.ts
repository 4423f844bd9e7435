/** A list with one entry more at its end, or without it where it stood there already. */
export const toggled = <Entry>(list: readonly Entry[], entry: Entry) =>
  list.includes(entry) ? list.filter((one) => one !== entry) : [...list, entry]

/** The ids in a text that separates them by commas, each once. */
export const idsIn = (text = '') => [...new Set(text.split(',').filter(Boolean))]

/** All entries of a tree, each before those below it. */
export const allOf = <Node extends { children?: Node[] }>(nodes: readonly Node[]): Node[] =>
  nodes.flatMap((node) => [node, ...allOf(node.children ?? [])])
