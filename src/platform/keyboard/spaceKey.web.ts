const PRESSED_BY_SPACE = /^(switch|checkbox|radio|tab|menuitem|option)$/

/** Of all that can be pressed, the web's views answer Space for buttons alone. */
export function pressBySpace(): void {
  window.addEventListener('keydown', (event) => {
    const { key, target, repeat } = event
    if (key !== ' ' || !(target instanceof HTMLElement)) return
    if (!PRESSED_BY_SPACE.test(target.getAttribute('role') ?? '')) return
    // The page would scroll.
    event.preventDefault()
    if (!repeat) target.click()
  })
}
