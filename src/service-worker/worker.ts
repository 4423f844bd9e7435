/// <reference lib="webworker" />
// Keeps all files of the build, so that the app opens without the server and no tap waits for code. The files of a newer
// build are fetched beside them; it runs from the next start on.
declare const self: ServiceWorkerGlobalScope
/** Written by the build: its version and every file of it. */
declare const BUILD: { version: string; files: string[] }

const cacheName = `build-${BUILD.version}`
const pageRoute = /^\/(pages|e2e)\/|^\/$/

/** Files named by their content are taken from an older build, or from what the browser has just fetched for the page. */
async function keepFile(cache: Cache, file: string) {
  const named = file.startsWith('/assets/')
  const known = named && (await caches.match(file))
  if (known) await cache.put(file, known)
  else await cache.add(new Request(file, { cache: named ? 'default' : 'no-cache' }))
}

/** Four files at a time: the browser has six lines to the server, and the app needs some. */
async function keepFiles() {
  const cache = await caches.open(cacheName)
  const files = BUILD.files.values()
  const keepNext = async () => {
    for (const file of files) await keepFile(cache, file)
  }
  await Promise.all([keepNext(), keepNext(), keepNext(), keepNext()])
}

async function dropOldBuilds() {
  const old = (await caches.keys()).filter((name) => name.startsWith('build-') && name !== cacheName)
  await Promise.all(old.map((name) => caches.delete(name)))
}

self.addEventListener('install', (event) => event.waitUntil(keepFiles()))
self.addEventListener('activate', (event) =>
  event.waitUntil(dropOldBuilds().then(() => self.clients.claim())),
)
self.addEventListener('message', (event) => {
  if (event.data === 'takeOver') self.skipWaiting()
})

/** Leaves what was tapped for the app, and brings the app to the front or opens it. */
async function openTapped(payload: string) {
  const cache = await caches.open('tapped-notification')
  await cache.put('/tapped', new Response(payload))
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  for (const window of windows) window.postMessage('tapped')
  await (windows[0]?.focus() ?? self.clients.openWindow('/'))
}

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openTapped(event.notification.data))
})

self.addEventListener('fetch', (event) => {
  const { request } = event
  const url = new URL(request.url)
  if (request.method !== 'GET' || url.origin !== location.origin) return
  const file = request.mode === 'navigate' && pageRoute.test(url.pathname) ? '/index.html' : url.pathname
  if (!BUILD.files.includes(file)) return
  event.respondWith(
    caches
      .open(cacheName)
      .then((cache) => cache.match(file))
      .then((kept) => kept ?? fetch(request)),
  )
})
export {}
