import type { Commands } from '@contract/commands'

/** What comes along with a command of the server. */
type Along<Sign extends keyof Commands> = Commands[Sign] extends null ? [] : [param: Commands[Sign]]

/** What the areas do when something happens to the app. The steps of a list start in order. */
export interface Plugged {
  /** Someone was signed in before; the phone's own data may be shown. */
  restored: (() => unknown)[]
  /** Someone has just signed in. */
  signedIn: (() => unknown)[]
  /** Somebody has been signed in for two seconds: what the first page need not wait for begins. */
  settled: (() => unknown)[]
  /** The account is being loaded. */
  accountLoads: (() => unknown)[]
  /** The person's identities are read: at the start, and whenever they may have changed. */
  identitiesLoad: (() => unknown)[]
  /** The app came to the foreground. */
  shown: (() => unknown)[]
  /** The network came or went. */
  online: ((connected: boolean) => unknown)[]
  /** The command channel has been open for a while. */
  channelOpen: (() => unknown)[]
  /** The person has signed out: nothing of theirs may stay. The next one waits until this is done. */
  cleared: (() => unknown)[]
  commands: {
    [Sign in 'refreshContacts' | 'refreshIm' | 'clearChatData' | 'refreshBizRelation']: ((
      ...along: Along<Sign>
    ) => unknown)[]
  } & {
    /** The person's identities have changed: their chats are loaded anew. */
    reloadIm: (() => unknown)[]
  }
}

let fetchLists = async (): Promise<{ default: Plugged }> => Promise.reject(new Error('nothing plugged in'))

/** The lists are fetched at their first use, so that nobody loads them to sign in. */
export const plugIn = (fetch: typeof fetchLists) => (fetchLists = fetch)

type Step = (...values: unknown[]) => unknown

/** Starts each step in its turn; one that fails is logged and holds up no other. */
const run = (steps: Step[], ...values: unknown[]) =>
  Promise.all(
    steps.map(async (step) => {
      try {
        await step(...values)
      } catch (error) {
        console.error('a plugged step failed', error)
      }
    }),
  )

/** Tells the areas of an event, until they have done their part. Where their lists cannot be fetched, that is logged. */
export async function runPlugged<Name extends keyof Omit<Plugged, 'commands'>>(
  name: Name,
  ...values: Parameters<Plugged[Name][number]>
) {
  try {
    const { default: lists } = await fetchLists()
    await run(lists[name] as Step[], ...values)
  } catch (error) {
    console.warn(`the areas do not know: ${name}`, error)
  }
}

/** Has the areas begin what a command asks for. */
export async function runCommand<Name extends keyof Plugged['commands']>(
  name: Name,
  ...along: Parameters<Plugged['commands'][Name][number]>
) {
  const { default: lists } = await fetchLists()
  void run(lists.commands[name] as Step[], ...along)
}
