import { isTextField } from './textFocus.web'

const PRESSED_BY_SPACE = /^(switch|checkbox|radio|tab|menuitem|option)$/

/** Of all that can be pressed, the web's views answer Space for buttons alone, and Enter for all but links. */
export function pressBySpace(): void {
  const press = (event: KeyboardEvent) => {
    const { key, target, repeat } = event
    if (!(target instanceof HTMLElement)) return
    // A held Enter would press a button again and again, and then what has come in its place.
    if (key === 'Enter' && repeat && !isTextField(target)) return event.preventDefault()
    const role = target.getAttribute('role') ?? ''
    // One with an address is the browser's own.
    const isOurLink = role === 'link' && !target.hasAttribute('href')
    if (key === ' ' ? !PRESSED_BY_SPACE.test(role) : key !== 'Enter' || !isOurLink) return
    // The page would scroll.
    event.preventDefault()
    if (!repeat) target.click()
  }
  // On its way down: the web's views keep an Enter from going up, those of a link too.
  window.addEventListener('keydown', press, true)
}
