import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { KeyboardAvoidingView } from 'react-native-keyboard-controller'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** How much of the room that the content keeps for the system's bar stays free above the keyboard. */
const GAP = 10

interface KeyboardSpaceProps {
  /** The content keeps room for the system's bar, which the keyboard covers too. */
  hasBarRoom?: boolean
  children: ReactNode
}

/** Fills its parent and keeps free what the keyboard covers. */
export function KeyboardSpace({ hasBarRoom = false, children }: KeyboardSpaceProps) {
  const { bottom } = useSafeAreaInsets()
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={hasBarRoom ? Math.min(0, GAP - bottom) : 0}
      style={StyleSheet.absoluteFill}
      pointerEvents="box-none"
    >
      {children}
    </KeyboardAvoidingView>
  )
}
