export const isTextField = (element: Element) => element.matches('input, textarea, [contenteditable=true]')

export function textFieldFocused(): boolean {
  const focused = typeof document === 'undefined' ? null : document.activeElement
  return focused instanceof HTMLElement && isTextField(focused)
}
