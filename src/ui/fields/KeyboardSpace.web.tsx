import { type ReactNode, useLayoutEffect, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'

/** Fills its parent and keeps free what the keyboard covers. */
export function KeyboardSpace({ children }: { hasBarRoom?: boolean; children: ReactNode }) {
  const covered = useSyncExternalStore(softKeyboard.listen, softKeyboard.height, softKeyboard.height)
  useLayoutEffect(() => {
    if (covered > 0) document.activeElement?.scrollIntoView({ block: 'nearest' })
  }, [covered])
  return (
    <View style={[StyleSheet.absoluteFill, { paddingBottom: covered }]} pointerEvents="box-none">
      {children}
    </View>
  )
}
