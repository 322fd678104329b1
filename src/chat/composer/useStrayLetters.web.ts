import { type RefObject, useEffect } from 'react'
import { textFieldFocused } from '@/platform/textFocus'

function isWriting({ key, code, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  if (ctrlKey || metaKey) return code === 'KeyV' && !altKey
  // The space bar presses buttons.
  return key.length === 1 && key !== ' ' && !altKey
}

/** Nothing lies over it: no menu, no dialog, no other screen. */
function isOnTop(element: HTMLElement): boolean {
  const { left, top, width, height } = element.getBoundingClientRect()
  const found = document.elementFromPoint(left + width / 2, top + height / 2)
  // None, while its screen still slides into the window.
  return found === element || found === null
}

/** Lets a field take what is written or pasted while no field has the focus. */
export function useStrayLetters(field: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      const element = field.current
      if (!element || textFieldFocused() || !isWriting(event) || !isOnTop(element)) return
      element.focus({ preventScroll: true })
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [field])
}
