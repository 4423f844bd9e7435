function fit(field: HTMLElement) {
  field.style.height = ''
  field.style.height = `${field.scrollHeight}px`
}

/** `v-grows` keeps a text field as high as its text; its style sets the limit. */
export const vGrows = { mounted: fit, updated: fit }
