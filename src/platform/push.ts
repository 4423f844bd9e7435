import { shownBanner, type Banner } from './banner'
import { holdDatabases } from './database/held'
import { getPushClientId } from './system'

interface Listeners {
  received: (payload: string) => void
  tapped: (payload: string) => void
}

interface ShownMessage {
  payload: string
  remove(): void
}

const allowed = () => 'Notification' in window && Notification.permission === 'granted'

/** This phone as the push service knows it. */
export const getClientInfo = async () => ({ clientid: await getPushClientId(), notifications: allowed() })

/** The service worker has the notifications, once it runs. */
async function notifier() {
  const worker = await navigator.serviceWorker?.getRegistration()
  return worker?.active ? worker : undefined
}

/** Some browsers let an app ask only while the person taps. */
function askAtNextTap() {
  if (!('Notification' in window) || Notification.permission !== 'default') return
  addEventListener('click', () => void Notification.requestPermission(), { once: true })
}

let tapped: Listeners['tapped'] = () => {}

/** Where the service worker leaves the payload of a tapped notification: the app may have to start first. */
const tapCache = 'tapped-notification'

async function takeTap() {
  const left = await caches.match('/tapped', { cacheName: tapCache })
  // Looked for twice at a time, it is found once.
  if (left && (await caches.delete(tapCache))) tapped(await left.text())
}

/** The push service gives a sign of life every half a minute. */
const patience = 90_000

/** Opens the stream of pushes, and another one in its place when it has gone silent. */
function openStream(address: string, received: Listeners['received']) {
  const stream = new EventSource(address)
  let silence: ReturnType<typeof setTimeout>
  function hear() {
    clearTimeout(silence)
    silence = setTimeout(() => {
      stream.close()
      openStream(address, received)
    }, patience)
  }
  hear()
  for (const event of ['open', 'sign', 'message']) stream.addEventListener(event, hear)
  stream.addEventListener('message', ({ data }) => received(data))
}

/** Listens to the push service and to taps on its notifications, one that started the app too. */
export async function listenToPush(listeners: Listeners) {
  tapped = listeners.tapped
  askAtNextTap()
  // Of several windows only one can be used, and that one listens.
  await holdDatabases()
  navigator.serviceWorker?.addEventListener('message', ({ data }) => data === 'tapped' && takeTap())
  if (navigator.serviceWorker) takeTap()
  openStream(`/push?clientId=${await getPushClientId()}`, listeners.received)
}

/** Shows a notification, as a banner over the pages where the browser shows none. */
export async function createMessage(message: Banner) {
  const worker = allowed() ? await notifier() : undefined
  if (!worker) return void (shownBanner.value = message)
  const { title, content: body, payload: data } = message
  await worker.showNotification(title, { body, data, icon: '/icon-192.png' })
}

export function tapBanner({ payload }: Banner) {
  shownBanner.value = undefined
  tapped(payload)
}

/** The notifications of this app that can be seen now. */
export async function getAllMessage(): Promise<ShownMessage[]> {
  const worker = await notifier()
  const shown = (await worker?.getNotifications())?.map((one) => ({
    payload: one.data,
    remove: () => one.close(),
  }))
  const banner = shownBanner.value
  return [
    ...(shown ?? []),
    ...(banner ? [{ payload: banner.payload, remove: () => void (shownBanner.value = undefined) }] : []),
  ]
}

/** Takes away all notifications, and a tap that nobody has acted on. */
export async function clearMessages() {
  for (const message of await getAllMessage()) message.remove()
  if (navigator.serviceWorker) await caches.delete(tapCache)
}
