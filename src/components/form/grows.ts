/** Makes a text field as high as its text; its style sets the limit. */
export function grow(field: HTMLTextAreaElement) {
  field.style.height = ''
  // Measuring takes time, and an empty one has its height already.
  if (field.value) field.style.height = `${field.scrollHeight}px`
}

/** `v-grows` keeps it so. */
export const vGrows = { mounted: grow, updated: grow }
