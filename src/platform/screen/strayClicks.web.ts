const CONTROLS = '[tabindex], a, button, input, textarea, label'

/**
 * After a touch a browser clicks on whatever lies under the finger by then: the ground of a menu that the long
 * press has just opened, or a row that has moved there. Only what was touched may be clicked.
 */
export function dropStrayClicks(): void {
  let touched: Element | null = null
  const onDown = ({ pointerType, target }: PointerEvent) => {
    touched = pointerType === 'touch' && target instanceof Element ? target : null
  }
  const onClick = (event: MouseEvent) => {
    if (!event.isTrusted) return
    const { target } = event
    const started = touched
    touched = null
    if (!started?.isConnected || !(target instanceof Element)) return
    const control = target.closest(CONTROLS) ?? target
    if (control.contains(started)) return
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener('pointerdown', onDown, true)
  window.addEventListener('click', onClick, true)
}
