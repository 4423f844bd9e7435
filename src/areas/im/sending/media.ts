import { downloadFile, isWhole } from '@/platform/files'
import { retry } from '@/platform/retry'
import { appConfig } from '@/shell/appConfig'
import { server } from '@/shell/post'
import type { ChatMessage } from '@/store/chatRecords'
import { serviceTime } from '@/areas/im/client/clock'

/** When a message reached the phone, if that was long after it was sent: its files stay at the service from then on. */
export const arrivalOf = ({ cloudCustomData: data, time }: ChatMessage) =>
  data && 'arrived' in data && data.arrived ? data.arrived : time

/** Whether the service still keeps the pictures and films of a message that arrived at a time, in Unix seconds. */
export const mediaAlive = (time: number) => serviceTime() < time + appConfig.imImageExpireTime * 3600

const timeout = 15000

interface Download {
  done: Promise<boolean>
  listeners: Set<(part: number) => void>
}
const running = new Map<string, Download>()

const addressOf = (remote: string) => new URL(remote, server.address).href

/** Fetches a file of a message to its place on the phone. Whoever asks for the same one meanwhile waits along. */
export function fetchMedia(remote: string, local: string, onProgress: (part: number) => void = () => {}) {
  const known = running.get(local)
  if (known) {
    known.listeners.add(onProgress)
    return known.done
  }
  const listeners = new Set([onProgress])
  const tell = (part: number) => listeners.forEach((listener) => listener(part))
  const done = retry(() => downloadFile(addressOf(remote), local, { timeout, onProgress: tell })).finally(
    () => running.delete(local),
  )
  running.set(local, { done, listeners })
  return done
}

/** Whether the service no longer has a file. One that never reached it has a path of the phone in place of an address. */
const isGone = async (remote: string) =>
  !remote ||
  remote.startsWith('_') ||
  fetch(addressOf(remote), { method: 'HEAD' }).then(
    ({ status }) => status === 404,
    () => false,
  )

/** Looks for a file of a message on the phone, then at the service, from where it comes. */
export async function bringMedia(local: string, remote: string) {
  if (await isWhole(local)) return 'here'
  if (await isGone(remote)) return 'gone'
  return (await fetchMedia(remote, local)) ? 'here' : 'out of reach'
}
