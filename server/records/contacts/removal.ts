import { collection } from '../../database'

/** Somebody who was taken out of the contacts of an identity, or the customers of an organisation. */
interface Removal {
  /** The codes of both. */
  removalId: string
}

const removals = collection<Removal>('removal', 'removalId')

/** From now on they come back only if the owner adds them. */
export const keepOut = (owner: string, code: string) => void removals.add({ removalId: `${owner} ${code}` })

export const isKeptOut = (owner: string, code: string) => removals.get(`${owner} ${code}`) !== undefined

export const letIn = (owner: string, code: string) => removals.remove(`${owner} ${code}`)
