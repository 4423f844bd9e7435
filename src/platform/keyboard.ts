/** Keeps `--keyboard`, the height that the phone's keyboard covers, for styles, and what is being typed in sight. */
export function followKeyboard() {
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    const covered = Math.max(0, innerHeight - view.height)
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
    if (covered) document.activeElement?.scrollIntoView({ block: 'center' })
  })
}
