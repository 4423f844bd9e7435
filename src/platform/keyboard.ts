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

/**
 * Lets a keyboard do what a finger does also where something is drawn as a tab, a switch or a choice but is no button of the
 * browser: Enter and the space bar tap it, arrows lead to the next tab or choice. `by-tab` tells styles that the person goes by
 * the Tab key: browsers show the focus also after Back from a field.
 */
export function tapByKeys() {
  const { classList } = document.documentElement
  addEventListener('pointerdown', () => classList.remove('by-tab'), true)
  window.addEventListener('keydown', (event) => {
    const { key, target } = event
    if (key === 'Tab') classList.add('by-tab')
    const isDrawn = target instanceof HTMLElement && target.matches('[role][tabindex]:not(button, a, input)')
    if (!isDrawn || !/button|switch|checkbox|radio|tab$/.test(target.role!)) return
    if (key === 'Enter' || key === ' ') {
      event.preventDefault()
      return target.click()
    }
    const group = target.closest('[role=dialog]') ?? target.closest('[role=tablist]')
    if (!group || !/^Arrow/.test(key)) return
    event.preventDefault()
    const choices = [...group.querySelectorAll<HTMLElement>('[role=tab], [role=menuitemradio]')].filter(
      (choice) => !choice.closest('[aria-hidden=true]'),
    )
    choices[choices.indexOf(target) + (/Up|Left/.test(key) ? -1 : 1)]?.focus()
  })
}
