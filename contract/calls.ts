/** A call that is asked without anything. */
export type Nothing = Record<never, never>

/** 1 for yes. */
export type Flag = 0 | 1

/** What every call of the server answers. `code` 1 is success; `msg` is shown to the person otherwise. */
export interface ApiReply<Data = unknown> {
  code: number
  msg: string
  data: Data
}

export interface PageData<Entry> {
  records: Entry[]
  total: number
  pages: number
}

export interface PageAsk {
  pageNo: number
  pageSize: number
}

/**
 * One side judges what the other can still change. The record comes with a sign of what it says; who answers sends it back,
 * so that nobody agrees to what they have not seen.
 */
export interface Seen {
  seen: string
}

/** The same in what is asked. Older phones and other programs may leave it out; ours does not, as `SignedAsk` has it. */
export type AsSeen = Partial<Seen>

/** The `code` of a refusal because the record no longer says what the person has seen. */
export const outdated = -409

/** The `code` of a refusal that stands however often the same is asked, as for want of a right. */
export const final = -403

/** As many entries as a list may have in what is asked; whoever has more asks several times. */
export const mostInList = 1000

/** The shape of an area's calls: each path with what is asked and what comes back. */
export type CallTable<Table> = { [Path in keyof Table]: { ask: object; data: unknown } }

/** Where the server answers a call: below `/vemo/api/app/v1/`, but for the paths that begin with `shopweb/`. */
export const addressOf = (path: string) => `/vemo/api/${path.startsWith('shopweb/') ? '' : 'app/v1/'}${path}`
