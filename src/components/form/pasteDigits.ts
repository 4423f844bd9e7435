/** Phones copy numbers as "+86 138 0000 0002", for which a field of eleven digits has no room. */
export function pasteDigits(event: ClipboardEvent) {
  const field = event.target as HTMLInputElement
  const text = event.clipboardData?.getData('text') ?? ''
  const digits = text.replace(/\D/g, '').replace(/^86(?=1\d{10}$)/, '')
  if (field.type !== 'tel' || !digits) return
  // Counts as typed: with the limit of the field, and to be undone.
  if (document.execCommand('insertText', false, digits)) event.preventDefault()
}
