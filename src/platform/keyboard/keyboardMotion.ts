import { KeyboardEvents, useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller'
import { useDerivedValue } from 'react-native-reanimated'
import type { Unlisten } from '@/platform/types'
import type { KeyboardMotion, KeyboardWatcher } from './keyboardMotionTypes'

/** Follows the keyboard's own animation frame by frame. */
export function useKeyboardMotion(): KeyboardMotion {
  const { progress, height } = useReanimatedKeyboardAnimation()
  const covered = useDerivedValue(() => Math.abs(height.get()))
  return { progress, covered }
}

export function watchKeyboard({ onMove, onRest }: KeyboardWatcher): Unlisten {
  const subscriptions = [
    KeyboardEvents.addListener('keyboardWillShow', () => onMove(true)),
    KeyboardEvents.addListener('keyboardDidShow', ({ height }) => onRest(true, height)),
    KeyboardEvents.addListener('keyboardWillHide', () => onMove(false)),
    KeyboardEvents.addListener('keyboardDidHide', () => onRest(false, 0)),
  ]
  return () => subscriptions.forEach((subscription) => subscription.remove())
}
