import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { KeyboardAvoidingView } from 'react-native-keyboard-controller'

/** Fills its parent and keeps free what the keyboard covers. */
export function KeyboardSpace({ children }: { children: ReactNode }) {
  return (
    <KeyboardAvoidingView behavior="padding" style={StyleSheet.absoluteFill} pointerEvents="box-none">
      {children}
    </KeyboardAvoidingView>
  )
}
