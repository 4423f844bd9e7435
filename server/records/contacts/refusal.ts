import { collection } from '../../database'
import type { Identity } from '../identity/identity'
import { relationChanged } from '../identity/relation-change'

/** One identity refuses the messages of another. */
interface Refusal {
  /** The codes of both. */
  refusalId: string
}

const refusals = collection<Refusal>('refusal', 'refusalId')
const idOf = (one: Identity, other: Identity) => `${one.identyCode} ${other.identyCode}`

export const refuses = (one: Identity, other: Identity) => refusals.get(idOf(one, other)) !== undefined

export function setRefusal(one: Identity, other: Identity, refused: boolean) {
  const refusalId = idOf(one, other)
  if (refused) refusals.add({ refusalId })
  else refusals.remove(refusalId)
  relationChanged(one, other)
}
