import { refusal } from '@contract/im-wire'
import type { Progress } from './database/chatTables'
import type { ImFailure, ImSdk } from './client/types'
import { $timDb } from './database/timDb'

type Reached = Omit<Progress, 'kept'>

/** An identity's line to the chat service. */
export interface Line {
  sdk: ImSdk
  /** How far the phone remembers to know the identity's chats, with nothing missing. */
  known: Progress
  /** How far it knows them by now; nothing while something is missing. */
  reached(): Reached | undefined
  /** Reads all conversations anew. */
  readAll(): Promise<void>
  /** The phone has lost messages: all that the service still has is read anew. */
  startOver(): void
  /** Hands over what the person has done. Ends when the service has been told of all that it can be told of. */
  handOver(): Promise<void>
  /** Called when the login holds and all that was missed is known. */
  whenReady(): void
}

/** By IM user id. They are kept out of the store, whose reactive records a client does not bear. */
export const lines = new Map<string, Line>()

let whenLoginOver = () => {}
/** Says what happens when a login has run out. */
export const onLoginOver = (listener: () => void) => (whenLoginOver = listener)

export function imErrorDeal(label: string, { code, message }: ImFailure) {
  console.warn('the chat service:', label, code, message)
  if (code === refusal.loginOver) whenLoginOver()
}

/** Whether the service has not decided on something: it is handed over again. */
export const isUndecided = (failure: unknown) =>
  [500, refusal.noConnection, refusal.loginOver].includes((failure as ImFailure).code)

/** Asks the chat service for an identity. Never fails: without an answer it gives null. */
export async function imCall<Result>(
  own: string,
  label: string,
  run: (sdk: ImSdk) => Promise<Result>,
): Promise<Result | null> {
  const line = lines.get(own)
  if (!line) return null
  try {
    return await run(line.sdk)
  } catch (failure) {
    // What was under way at the sign-out fails, which needs no words.
    if (lines.get(own) === line) imErrorDeal(label, failure as ImFailure)
    return null
  }
}

/** For calls where a conversation that the service does not know is no failure. */
export const orUnknown = <Result>(call: Promise<Result>) =>
  call.catch((failure: ImFailure) => {
    if (failure.code !== refusal.noConversation) throw failure
    return 'unknown' as const
  })

/** From here on the service tells what happens, at the next login too. It keeps the files that the phone has not fetched yet. */
export async function remember(own: string, reached?: Reached) {
  const line = lines.get(own)
  // Asked again after the waits: meanwhile the phone may have lost what it had.
  if (!reached || !line?.reached()) return
  const kept = (await $timDb.getMissing(own, 1))?.length === 0 ? reached.number : line.known.kept
  const known = { ...reached, kept }
  if (!(await $timDb.saveProgress(own, known)) || !line.reached()) return
  line.known = known
  line.sdk.noteKept(kept)
}
