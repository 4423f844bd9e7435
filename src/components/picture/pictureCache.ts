import { downloadFile } from '@/platform/files'
import { server } from '@/shell/post'

/** Whether a picture lies on a server; the own server names its files from the root. */
export const isRemote = (address: string) => /^(https?:|\/files\/)/.test(address)

function hash(text: string) {
  let sum = 0x811c9dc5
  for (let place = 0; place < text.length; place++)
    sum = Math.imul(sum ^ text.charCodeAt(place), 0x01000193) >>> 0
  return sum.toString(36)
}

/** Where the phone keeps its copy of a remote picture. Addresses that end alike have different copies. */
export function cacheFilePath(address: string, folder = 'default', root = '_doc/cache/img/') {
  const inner = folder.replace(/^\/|\/$/g, '')
  const name = address.slice(address.lastIndexOf('/') + 1).slice(-80)
  return `${root}${inner && `${inner}/`}${hash(address)}-${name}`
}

const downloads = new Map<string, Promise<boolean>>()

/**
 * Fetches a picture of the own server to its place on the phone; whoever asks for the same one meanwhile waits along. By one
 * from elsewhere somebody could see who looks at a card, and when.
 */
export async function fetchPicture(address: string, path: string, timeout = 15000) {
  if (!URL.canParse(address, server.address)) return false
  const { href, origin, pathname } = new URL(address, server.address)
  // The server has looked at the size of these alone; `svg` it draws itself.
  if (origin !== new URL(server.address).origin || !/\.(avif|bmp|gif|jpe?g|png|svg|webp)$/.test(pathname))
    return false
  const running =
    downloads.get(path) ?? downloadFile(href, path, { timeout }).finally(() => downloads.delete(path))
  downloads.set(path, running)
  return running
}
