import { useEffect } from 'react'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { textFieldFocused } from '@/platform/keyboard/textFocus'
import { backKey } from '@/platform/screen/backKey'
import type { Unlisten } from '@/platform/types'

/** The back key first only hides the keyboard that somebody writes with. */
export const keyboardTakesBack = (keyboardShown: boolean, fieldFocused: boolean): boolean =>
  keyboardShown && fieldFocused

/** True when the back key is used up by hiding the keyboard. */
export function hideKeyboardOnBack(): boolean {
  if (!keyboardTakesBack(softKeyboard.isShown(), textFieldFocused())) return false
  softKeyboard.hide()
  return true
}

/** Listens only while the keyboard is up, and so is asked before everyone who listened earlier. */
export function useKeyboardBack(): void {
  useEffect(() => {
    let stopBack: Unlisten | null = null
    const stopKeyboard = softKeyboard.listen((height) => {
      if (height > 0) {
        stopBack ??= backKey.listen(hideKeyboardOnBack)
        return
      }
      stopBack?.()
      stopBack = null
    })
    return () => {
      stopKeyboard()
      stopBack?.()
    }
  }, [])
}
