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
