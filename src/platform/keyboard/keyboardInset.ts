import { useSyncExternalStore } from 'react'
import { softKeyboard } from './softKeyboard'

/** How much of the window the keyboard covers above the system's bar. */
export const useKeyboardInset = (): number =>
  useSyncExternalStore(softKeyboard.listen, softKeyboard.height, softKeyboard.height)
