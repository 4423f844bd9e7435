/** Keeps `--keyboard`, the height that the phone's keyboard covers, for styles, and what is being typed in sight. */
export function followKeyboard() {
  const view = window.visualViewport
  let before = 0
  view?.addEventListener('resize', () => {
    // Who enlarges the page sees less of it too: that part is no keyboard.
    const seen = view.height * view.scale
    const covered = Math.max(0, Math.round(document.documentElement.clientHeight - seen))
    if (covered === before) return
    before = covered
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
    if (covered) document.activeElement?.scrollIntoView({ block: 'center' })
  })
}

/**
 * Hands over a word that is still being composed when the person taps or sends, as if it were finished: what they see in
 * a field is what they mean.
 */
export function handOverComposed() {
  const finish = () => document.activeElement?.dispatchEvent(new CompositionEvent('compositionend'))
  for (const event of ['click', 'submit']) addEventListener(event, finish, true)
}
