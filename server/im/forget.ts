import { sql } from '../database'
import { forgetEvents } from './events'
import { filesIn, forgetUnusedFiles, removeFiles } from './files'
import { messageIn, type MessageRow } from './tables'

/** For how many seconds messages stay once they have arrived: time for a new phone, and to fetch their files. */
export const keptFor = 7 * 24 * 3600
/** Each second so many events: more than come in, and few enough to hold up nobody. */
const atOnce = 2000

/** Takes a message from one side. Once neither side has it, it goes with its files. */
export function drop(owner: string, peer: string, ID: string) {
  const [message] = sql<MessageRow>('SELECT * FROM imMessage WHERE ID = ?', ID)
  if (!message) return
  const place = 'owner = ? AND peer = ? AND time = ? AND ID = ?'
  sql(`DELETE FROM imHistory WHERE ${place}`, owner, peer, message.time, ID)
  if (sql(`SELECT 1 FROM imHistory WHERE ${place}`, peer, owner, message.time, ID).length) return
  sql('DELETE FROM imMessage WHERE ID = ?', ID)
  removeFiles(message.sender, filesIn(messageIn(message).payload))
}

/** Forgets what has been on all phones of a person for long; previews of conversations stay. */
export function forgetOldMessages() {
  for (const { owner, kind, peer, ID } of forgetEvents(keptFor, atOnce))
    if (kind === 'in' || kind === 'out') drop(owner, peer, ID)
  forgetUnusedFiles(keptFor)
}
