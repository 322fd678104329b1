export function textFieldFocused(): boolean {
  const focused = typeof document === 'undefined' ? null : document.activeElement
  return focused instanceof HTMLElement && focused.matches('input, textarea, [contenteditable=true]')
}
