import { type RefObject, useEffect } from 'react'
import { canHaveFocus } from './refocus.web'
import { textFieldFocused } from './textFocus.web'

/**
 * Whoever has just pressed something beside the field writes on: the letters would go nowhere, and Enter press it
 * again.
 */
export function useStrayLetters(field: RefObject<object | null>): void {
  useEffect(() => {
    const take = ({ key, code, ctrlKey, altKey, metaKey }: KeyboardEvent) => {
      const pastes = (ctrlKey || metaKey) && code === 'KeyV'
      const writes = key.length === 1 && key !== ' ' && !ctrlKey && !altKey && !metaKey
      if ((!writes && !pastes) || textFieldFocused() || document.activeElement?.closest('[role=menu]')) return
      const element = field.current
      // The letter itself still comes to where the focus is by then.
      if (!(element instanceof HTMLElement) || !canHaveFocus(element)) return
      element.focus({ preventScroll: true })
      // Who has picked what was found looks for the next; a message goes on.
      if (element instanceof HTMLInputElement) element.select()
    }
    window.addEventListener('keydown', take, true)
    return () => window.removeEventListener('keydown', take, true)
  }, [field])
}
