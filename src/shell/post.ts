import { final, type ApiReply } from '@contract/calls'
import { toOwnTimes } from '@rules/dates'
import { hex } from '@rules/hex'
import { sendForm } from '@/platform/send-form'

/** Where the server is. The remote configuration may move it; the next request goes there. */
export const server = {
  address: location.origin,
  /** When it last answered, by its own clock. */
  moment: 0,
}

/** A call that brought no answer (`code` absent) or was refused by the server. */
export class CallFailure extends Error {
  constructor(
    public msg = '',
    public code?: number,
  ) {
    super(msg || 'no answer')
    this.name = 'CallFailure'
  }
}

export const hadNoAnswer = (error: unknown) => error instanceof CallFailure && error.code === undefined

/** The server has answered, and gives nothing. Who has to sign in anew has no answer yet. */
export const isRefusal = (error: unknown): error is CallFailure =>
  error instanceof CallFailure && error.code !== undefined && error.code !== -401

/** Asking again would change nothing. */
export const isFinal = (error: unknown) => isRefusal(error) && error.code === final

/** What a person reads where something could not be loaded. */
export const failureWords = (error: unknown) =>
  (error instanceof CallFailure && error.msg) || '加载失败，请检查网络'

export interface Sent {
  /** A path on the server, with or without its leading "/". */
  url: string
  body: object | FormData
  header?: Record<string, string | undefined>
  timeout: number
  /** Is told which part of a form has gone. Such a form has the time that it needs, as long as it gets on. */
  onProgress?: (part: number) => void
}

export interface Answer {
  status: number
  data: ApiReply
}

/** By this the server tells a request that is sent twice from a new one. */
export const newRequestId = () => hex(crypto.getRandomValues(new Uint8Array(16)))

function envelope(text: string) {
  const reply: Partial<ApiReply> | null = JSON.parse(toOwnTimes(text))
  if (typeof reply?.code !== 'number') throw new Error('no reply of the API')
  return reply as ApiReply
}

/** Sends one request and gives the reply's envelope; fails when none comes. */
export async function post({ url, body, header = {}, timeout, onProgress }: Sent): Promise<Answer> {
  const form = body instanceof FormData
  const headers = Object.entries({
    // A browser may send the same request twice.
    'Request-Id': newRequestId(),
    ...header,
    ...(form ? {} : { 'Content-Type': 'application/json' }),
  })
  const given = headers.filter((entry): entry is [string, string] => entry[1] !== undefined)
  const address = new URL(url.replace(/^\/?/, '/'), server.address)
  try {
    if (form && onProgress) {
      const { status, text } = await sendForm(address, body, given, onProgress)
      return { status, data: envelope(text) }
    }
    const response = await fetch(address, {
      method: 'POST',
      body: form ? body : JSON.stringify(body),
      headers: given,
      signal: AbortSignal.timeout(timeout),
    })
    const data = envelope(await response.text())
    server.moment = Number(response.headers.get('moment'))
    return { status: response.status, data }
  } catch {
    // falls through: no answer, a time-out or something that is no envelope
  }
  throw new CallFailure()
}
