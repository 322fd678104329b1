import { type ReactNode, useRef } from 'react'
import { StyleSheet, type View } from 'react-native'
import { useKeepFocus } from '@/platform/keyboard/keepFocus'
import { barIn, barOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { colors, shadows } from '@/ui/theme'

interface PaletteFrameProps {
  testID: string
  children: ReactNode
}

/** Lies over the lowest messages; whoever writes keeps the keyboard. */
export function PaletteFrame({ testID, children }: PaletteFrameProps) {
  const view = useRef<View>(null)
  useKeepFocus(view)
  return (
    <Moving ref={view} testID={testID} entering={barIn} exiting={barOut} style={styles.frame}>
      {children}
    </Moving>
  )
}

const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    left: 10,
    right: 10,
    bottom: 0,
    maxWidth: 520,
    maxHeight: '100%',
    overflow: 'hidden',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
})
