import type { Ask, Data, Path } from '@contract/index'
import { addressOf, type ApiReply } from '@contract/calls'
import { afterEach, beforeEach, vi } from 'vitest'
import { createServer } from '../app'
import { findByPhone } from '../records/account/account'
import { startSession } from '../records/account/session'

interface Options {
  token?: string
  orgCode?: string
  /** The names of files that go along, by their form fields. */
  files?: Record<string, string>
  /** What a browser repeats when it sends the same call anew. */
  id?: string
  /** The person has begun it again. */
  again?: boolean
}

const sampleFile = (name: string) =>
  name.endsWith('.png') ? Buffer.from('\x89PNG\r\n\x1a\n', 'latin1') : name

/** A form as browsers send it, with its length. */
export async function formWith(ask: object, files: Record<string, string>, content?: BlobPart) {
  const data = new FormData()
  data.append('ask', JSON.stringify(ask))
  for (const [field, name] of Object.entries(files))
    data.append(field, new Blob([content ?? sampleFile(name)]), name)
  const form = new Response(data)
  return {
    payload: Buffer.from(await form.arrayBuffer()),
    headers: { 'content-type': form.headers.get('content-type')! },
  }
}

/** Stops the clock for the tests of a file, which all begin at the same moment. Gives a way to let time pass. */
export function stopClock() {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date'] })
    vi.setSystemTime('2026-05-04T10:00:00')
  })
  afterEach(() => vi.useRealTimers())
  return (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)
}

/** A server in memory with the sample data, and typed calls to it. */
export async function startServer() {
  const app = await createServer({ testAids: true, works: false })

  async function call<P extends Path>(
    path: P,
    ask: Ask<P>,
    { token, orgCode, files, id, again }: Options = {},
  ) {
    const form = files && (await formWith(ask, files))
    const response = await app.inject({
      method: 'POST',
      url: addressOf(path),
      payload: form?.payload ?? ask,
      headers: {
        ...form?.headers,
        ...(token && { authorization: `Bearer ${token}` }),
        ...(orgCode !== undefined && { orgcode: orgCode }),
        ...(id && { 'request-id': id }),
        ...(again && { 'begun-again': '1' }),
      },
    })
    return response.json<ApiReply<Data<P>>>()
  }

  /** The access token of someone who has just signed in. */
  const signIn = (phone: string) => startSession(findByPhone(phone)!.userAccountNo).token

  return { app, call, signIn }
}
