import { collection } from '../../database'
import type { Identity } from './identity'

/** The private name that one identity gives another. */
interface NoteName {
  /** The codes of both. */
  noteNameId: string
  noteName: string
}

const noteNames = collection<NoteName>('noteName', 'noteNameId')
const idOf = (mine: Who, target: Who) => `${mine.identyCode} ${target.identyCode}`

type Who = Pick<Identity, 'identyCode'>

export const noteNameOf = (mine: Who, target: Who) => noteNames.get(idOf(mine, target))?.noteName ?? ''

/** An empty name takes the old one away. */
export function setNoteName(mine: Who, target: Who, noteName: string) {
  const noteNameId = idOf(mine, target)
  if (noteName) noteNames.add({ noteNameId, noteName })
  else noteNames.remove(noteNameId)
}
