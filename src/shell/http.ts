import { addressOf, type ApiReply } from '@contract/calls'
import type { Ask, Data, Path, SignedAsk } from '@contract/index'
import { fingerprint } from '@rules/fingerprint'
import { fileToSend } from '@/platform/files/disk'
import { persist } from './persist'
import { CallFailure, post, type Answer, type Sent } from './post'
import { session } from './session'
import { $token } from './token'
import { beginChange } from './unanswered'

interface CallOptions {
  /** The organisation for which the person acts; empty for the personal identity. */
  orgCode?: string
  timeout?: number
  /** Files that go along, each by its form field and its path on the phone. */
  files?: UploadFile[]
  requestId?: string
  /** The person has begun this change before, and had no answer. */
  again?: boolean
  /** Is told which part of the files has gone. */
  onProgress?: (part: number) => void
}

interface ChangeOptions extends Omit<CallOptions, 'requestId' | 'again'> {
  /** What tells that it is the same change when it is begun again; all that it asks, unless given. */
  sameBy?: unknown
}

export interface UploadFile {
  name: string
  uri: string
}

interface RequestOptions {
  url: string
  data?: object
  params?: object
  header?: Record<string, string | undefined>
  timeout?: number
}

interface UploadOptions {
  files: UploadFile[]
  formData?: Record<string, unknown>
  header?: Record<string, string | undefined>
  timeout?: number
  onProgress?: (part: number) => void
}

/** Calls that are made without being signed in. */
const signsIn = /\/login\/(?!loginOut$)/

let tokensGone = () => {}
let renewal: Promise<unknown> | undefined

/** Renews for all refused calls together; tells once when the person is signed out by it. */
function renew() {
  renewal ??= (async () => {
    const signedIn = $token.getRefreshToken()
    const renewed = (await $token.getTokenByRefresh()) === 1
    if (signedIn && !$token.getRefreshToken()) tokensGone()
    // Without an answer nobody knows whether the login holds.
    else if (signedIn && !renewed) throw new CallFailure()
  })().finally(() => (renewal = undefined))
  return renewal
}

async function send(sent: Sent): Promise<Answer> {
  const current = session.begin()
  const attempt = () => {
    const token = $token.getToken()
    const header = { ...sent.header, Authorization: token ? `Bearer ${token}` : undefined }
    return { token, answer: post({ ...sent, header }) }
  }
  try {
    const first = attempt()
    const answer = await first.answer
    if (answer.status !== 401 || !first.token || signsIn.test(sent.url)) return answer
    if (first.token === $token.getToken()) await renew()
    return $token.getToken() ? await attempt().answer : answer
  } finally {
    // The person has signed out meanwhile. So that nobody acts on the reply, it never arrives.
    if (!current()) await new Promise(() => {})
  }
}

const request = ({ url, data, params, header, timeout = 15000 }: RequestOptions) =>
  send({ url, body: { ...data, ...params }, header, timeout })

async function upload(
  path: string,
  { files, formData = {}, header, timeout = 60000, onProgress }: UploadOptions,
) {
  const body = new FormData()
  body.append('ask', JSON.stringify(formData))
  for (const { name, uri } of files) body.append(name, await fileToSend(uri))
  return send({ url: path, body, header, timeout, onProgress })
}

export const $http = {
  request,
  upload,
  /** Says what happens when the server has taken back the person's tokens. */
  onTokensGone: (listener: () => void) => (tokensGone = listener),
}

/** The whole reply of a call, for those who go on by its code; fails when none comes. */
export async function replyTo<P extends Path>(
  path: P,
  ask: Ask<P>,
  { orgCode, timeout, files, requestId, again, onProgress }: CallOptions = {},
): Promise<ApiReply<Data<P>>> {
  const header = {
    orgCode,
    ...(requestId && { 'Request-Id': requestId }),
    ...(again && { 'Begun-Again': '1' }),
  }
  const { data } = files
    ? await upload(addressOf(path), { files, formData: { ...ask }, header, timeout, onProgress })
    : await request({ url: addressOf(path), data: ask, header, timeout })
  return data as ApiReply<Data<P>>
}

function dataOf<Answered>({ code, msg, data }: ApiReply<Answered>) {
  if (code !== 1) throw new CallFailure(msg, code)
  return data
}

/** The data of a call; fails with the server's code and text when it is refused. */
export const read = async <P extends Path>(path: P, ask: Ask<P>, options?: CallOptions) =>
  dataOf(await replyTo(path, ask, options))

/**
 * A chosen file has another path each time, so it is known by what it holds: at its beginning and its end, for films are long.
 */
const printsOf = (files: UploadFile[]) =>
  Promise.all(
    files.map(async ({ name, uri }) => {
      const file = await fileToSend(uri)
      const ends = new Blob([file.slice(0, 500_000), file.slice(-500_000)])
      return [name, file.size, fingerprint(new Uint8Array(await ends.arrayBuffer()))]
    }),
  )

/**
 * The whole reply to a call that changes something. A person who begins it again because no answer came, on a new page or
 * after a reload too, changes nothing twice.
 */
export async function replyToChange<P extends Path>(
  path: P,
  ask: SignedAsk<P>,
  { sameBy = ask, ...options }: ChangeOptions = {},
) {
  const { orgCode = '', files } = options
  const { agreed, ...begun } = beginChange(path, [sameBy, orgCode, files && (await printsOf(files))])
  const reply = await persist(() => replyTo(path, ask, { ...options, ...begun }))
  if (reply.code === 1) agreed()
  return reply
}

/** The same, so that what the server refuses never looks done. */
export const change = async <P extends Path>(
  path: P,
  ask: SignedAsk<P>,
  options?: ChangeOptions,
): Promise<Data<P>> => dataOf(await replyToChange(path, ask, options))
