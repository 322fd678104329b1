const PRESSED_BY_SPACE = /^(switch|checkbox|radio|tab|menuitem|option)$/
/** There a held Enter makes empty lines. */
const HAS_LINES = 'textarea, [contenteditable=true]'

/** Of all that can be pressed, the web's views answer Space for buttons alone, and Enter for all but links. */
export function pressByKeys(): void {
  const press = (event: KeyboardEvent) => {
    const { key, target, repeat } = event
    if (!(target instanceof HTMLElement)) return
    const role = target.getAttribute('role') ?? ''
    // A link with an address is the browser's own.
    const isOurs =
      key === ' '
        ? PRESSED_BY_SPACE.test(role)
        : key === 'Enter' && role === 'link' && !target.hasAttribute('href')
    // It would press a button again and again, and then what has come in its place. From a field it would send a
    // wrong password until the account is locked.
    const isHeld = key === 'Enter' && repeat && !target.matches(HAS_LINES)
    // Space would scroll the page.
    if (isOurs || isHeld) event.preventDefault()
    if (isOurs && !repeat) target.click()
  }
  // On its way down: the web's views keep an Enter from going up, those of a link too.
  window.addEventListener('keydown', press, true)
}
