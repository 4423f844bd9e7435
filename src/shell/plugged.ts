/** What the areas do when something happens to the app. Each list runs in order; nothing waits for its steps. */
export interface Plugged {
  /** Someone was signed in before; the phone's own data may be shown. */
  restored: (() => unknown)[]
  /** Someone has just signed in. */
  signedIn: (() => unknown)[]
  /** Somebody has been signed in for two seconds: what the first page need not wait for begins. */
  settled: (() => unknown)[]
  /** The account is being loaded. */
  accountLoads: (() => unknown)[]
  /** The app came to the foreground. */
  shown: (() => unknown)[]
  /** The network came or went. */
  online: ((connected: boolean) => unknown)[]
  /** The command channel has been open for a while. */
  channelOpen: (() => unknown)[]
  /** The person has signed out: nothing of theirs may stay. */
  cleared: (() => unknown)[]
  commands: {
    refreshContacts: ((param: Record<string, unknown>) => unknown)[]
    refreshIm: (() => unknown)[]
    /** The person's identities have changed: their chats are loaded anew. */
    reloadIm: (() => unknown)[]
    clearChatData: (() => unknown)[]
    refreshBizRelation: ((param: Record<string, unknown>) => unknown)[]
  }
}

let fetchLists = async (): Promise<{ default: Plugged }> => Promise.reject(new Error('nothing plugged in'))

/** The lists are fetched at their first use, so that nobody loads them to sign in. */
export const plugIn = (fetch: typeof fetchLists) => (fetchLists = fetch)

type Step = (...values: unknown[]) => unknown

/** Starts each step in its turn; one that fails is logged and holds up no other. */
function run(steps: Step[], ...values: unknown[]) {
  for (const step of steps) {
    const done = (async () => step(...values))()
    done.catch((error) => console.error('a plugged step failed', error))
  }
}

/** Tells the areas of an event. Nobody waits for them: where their lists cannot be fetched, that is logged. */
export async function runPlugged<Name extends keyof Omit<Plugged, 'commands'>>(
  name: Name,
  ...values: Parameters<Plugged[Name][number]>
) {
  try {
    const { default: lists } = await fetchLists()
    run(lists[name] as Step[], ...values)
  } catch (error) {
    console.warn(`the areas do not know: ${name}`, error)
  }
}

export async function runCommand(name: keyof Plugged['commands'], param: Record<string, unknown> = {}) {
  const { default: lists } = await fetchLists()
  run(lists.commands[name] as Step[], param)
}
