interface Run {
  text: string
  bold?: boolean
  /** What nobody may overlook. */
  urgent?: boolean
  /** The route of the page that a tap opens. */
  link?: string
}

interface Paragraph {
  centred: boolean
  runs: Run[]
}

function readRun(mark: string): Run {
  const [, bold] = /^\*\*(.+)\*\*$/s.exec(mark) ?? []
  if (bold) return { text: bold, bold: true }
  const [, urgent] = /^!!(.+)!!$/s.exec(mark) ?? []
  if (urgent) return { text: urgent, bold: true, urgent: true }
  const [, text, link] = /^\[(.+)\]\((.+)\)$/.exec(mark) ?? []
  return text ? { text, link } : { text: mark }
}

function readParagraph(block: string): Paragraph {
  const centred = /^\n?-> .+ <-$/.test(block)
  const text = centred ? block.replace(/-> | <-/g, '') : block
  const marks = /(\*\*.+?\*\*|!!.+?!!|\[[^\]]+\]\([^)]+\))/s
  return { centred, runs: text.split(marks).filter(Boolean).map(readRun) }
}

/**
 * Reads a long text that comes with the app. An empty line ends a paragraph, every other line break shows, and there
 * are five marks: `**bold**`, `!!bold and red!!`, `-> centred <-` around a paragraph, `[text](/pages/...)`, and `{name}` for a value.
 */
export const readDocument = (document: string, values: Record<string, string>) =>
  document
    .replace(/\{(\w+)\}/g, (mark, name: string) => values[name] ?? mark)
    .trim()
    .split('\n\n')
    .map(readParagraph)
