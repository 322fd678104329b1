import { type ScrollViewProps, TextInput } from 'react-native'
import { softKeyboard } from './softKeyboard'

/** A finger that moved less has tapped, in px. */
const TAP_TRAVEL = 12

let startedAt = 0

/** For a list below a text field: the keyboard goes once a finger moves the list. */
export const hideOnDrag: ScrollViewProps = {
  keyboardDismissMode: 'on-drag',
  // Android drags no list that has nothing to scroll, though the keyboard may cover half of it.
  onTouchStart({ nativeEvent }) {
    startedAt = nativeEvent.pageY
  },
  onMoveShouldSetResponderCapture({ nativeEvent, target }) {
    if (!softKeyboard.isShown() || Math.abs(nativeEvent.pageY - startedAt) < TAP_TRAVEL) return false
    // In the field itself a finger marks words.
    if (target === TextInput.State.currentlyFocusedInput()) return false
    softKeyboard.hide()
    return true
  },
}
