const roots = ['_doc/', '_www/', '_documents/', '_downloads/'] as const

interface Place {
  root: (typeof roots)[number]
  /** Folders and file below the root. */
  parts: string[]
}

/** Where a path lies; without a known root it lies in the app's own documents. */
export function placeOf(path: string): Place {
  const root = roots.find((root) => path.startsWith(root))
  const parts = path
    .slice(root?.length ?? 0)
    .split('/')
    .filter(Boolean)
  if (parts.some((part) => part === '.' || part === '..')) throw new Error('a path leads out of its folder')
  return { root: root ?? '_doc/', parts }
}

export const extensionOf = (path: string) => /\.(\w+)$/.exec(path)?.[1]?.toLowerCase() ?? ''
