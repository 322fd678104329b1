import type { DerivedValue } from 'react-native-reanimated'

export interface KeyboardMotion {
  /** From 0 closed to 1 open. */
  progress: DerivedValue<number>
  /** How much of the window the keyboard covers. */
  covered: DerivedValue<number>
}

export interface KeyboardWatcher {
  /** The keyboard begins to come or go. */
  onMove(opens: boolean): void
  /** It has come or gone. */
  onRest(open: boolean, covered: number): void
}
