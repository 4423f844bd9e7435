/** A short text that tells contents apart and does not hold them. */
export function fingerprint(content: string | Uint8Array) {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content
  let [one, two] = [0x9e3779b9, 0x85ebca6b]
  for (let place = 0; place < bytes.length; place++) {
    one = Math.imul(one ^ bytes[place]!, 0x01000193)
    two = Math.imul((two << 5) - two + bytes[place]!, 0x27d4eb2f)
  }
  return [one, two, bytes.length].map((part) => (part >>> 0).toString(36)).join('-')
}
