import path from 'node:path'

// Who may import whom. A room may always import itself; tests may import anything.
const mayImport = {
  contract: [],
  rules: ['contract'],
  'src/platform': ['rules'],
  'src/store': ['contract', 'rules', 'src/platform'],
  'src/shell': ['contract', 'rules', 'src/platform', 'src/store'],
  'src/components': ['contract', 'rules', 'src/platform', 'src/store', 'src/shell'],
  'src/areas': ['contract', 'rules', 'src/platform', 'src/store', 'src/shell', 'src/components'],
  'src/pages': ['contract', 'rules', 'src/platform', 'src/store', 'src/shell', 'src/components', 'src/areas'],
  server: ['contract', 'rules'],
}
const roomOf = (file) => Object.keys(mayImport).find((room) => file.startsWith(`${room}/`))
const areaOf = (file) => /^src\/areas\/([^/]+)\//.exec(file)?.[1]
/** Areas that others may call; each only by those behind it. */
const sharedAreas = ['im', 'contacts']
/** The rooms of `server/records/`, from the ground up: each may import those before it. */
const recordRooms = [
  'common',
  'account',
  'organisation',
  'identity',
  'applying',
  'contacts',
  'trade',
  'relation',
]
const recordRoomOf = (file) => /^server\/records\/([^/]+)\//.exec(file)?.[1]

const aliases = { '@contract/': 'contract/', '@rules/': 'rules/', '@/': 'src/' }

/** The imported file, told from the project's root; undefined for packages. */
function target(from, source) {
  if (source.startsWith('.')) return path.posix.join(path.posix.dirname(from), source)
  const alias = Object.keys(aliases).find((alias) => source.startsWith(alias))
  return alias && aliases[alias] + source.slice(alias.length)
}

/** Why `from` may not import `source`, or undefined where it may. */
export function forbidden(from, source) {
  const to = target(from, source)
  const [room, other] = [roomOf(from), to && roomOf(to)]
  if (!room || !other || /\.test\.ts$/.test(from)) return
  if (room !== other) return mayImport[room].includes(other) ? undefined : `${room} must not import ${other}`
  const [records, otherRecords] = [recordRoomOf(from), recordRoomOf(to)]
  if (records && otherRecords && recordRooms.indexOf(records) < recordRooms.indexOf(otherRecords))
    return `records/${records} must not import records/${otherRecords}`
  const [area, otherArea] = [areaOf(from), areaOf(to)]
  if (!area || area === otherArea || !otherArea) return
  const rank = (name) => (sharedAreas.includes(name) ? sharedAreas.indexOf(name) : sharedAreas.length)
  if (rank(otherArea) >= rank(area)) return `area ${area} must not import area ${otherArea}`
}

export const rooms = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = path.relative(context.cwd, context.filename).split(path.sep).join('/')
    const check = (node) => {
      const why = node.source && forbidden(from, String(node.source.value))
      if (why) context.report({ node, message: why })
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    }
  },
}
