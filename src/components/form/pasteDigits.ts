import { numberIn } from '@rules/validate'

/** Takes a pasted number without its blanks, for which a field of eleven digits has no room. */
export function pasteDigits(event: ClipboardEvent) {
  const field = event.target as HTMLInputElement
  const digits = numberIn(event.clipboardData?.getData('text') ?? '')
  if (field.type !== 'tel' || !digits) return
  // Counts as typed: with the limit of the field, and to be undone.
  if (document.execCommand('insertText', false, digits)) event.preventDefault()
}
