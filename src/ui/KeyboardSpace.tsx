import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { KeyboardAvoidingView } from 'react-native-keyboard-controller'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** How much of the room that the content keeps for the system's bar stays free above the keyboard. */
const GAP = 10

/** Fills its parent and keeps free what the keyboard covers. */
export function KeyboardSpace({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets()
  return (
    <KeyboardAvoidingView
      behavior="padding"
      // The keyboard covers the bar, too, for which the content already has room.
      keyboardVerticalOffset={Math.min(0, GAP - bottom)}
      style={StyleSheet.absoluteFill}
      pointerEvents="box-none"
    >
      {children}
    </KeyboardAvoidingView>
  )
}
