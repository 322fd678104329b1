const isTextField = (element: Element) => element.matches('input, textarea, [contenteditable=true]')
const hasKeyboard = () => window.matchMedia('(pointer: fine)').matches

/** Gives the focus back, but never brings up a phone's keyboard by it. */
export function refocus(element: Element | null): void {
  if (!(element instanceof HTMLElement) || !element.isConnected) return
  if (!isTextField(element) || hasKeyboard()) element.focus({ preventScroll: true })
}
