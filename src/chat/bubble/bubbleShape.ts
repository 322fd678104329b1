import { StyleSheet } from 'react-native'
import { transition } from '@/ui/motion/transition'
import { colors } from '@/ui/theme'

export const PRESSED_SCALE = 0.97

const bubble = {
  maxWidth: '100%',
  borderRadius: 14,
  overflow: 'hidden',
  ...transition('all', 200),
} as const

/** The bubble itself, in a row and as the copy that a menu lifts. */
export const bubbleShape = StyleSheet.create({
  own: { ...bubble, borderBottomRightRadius: 4, backgroundColor: colors.bubbleMine },
  other: { ...bubble, borderBottomLeftRadius: 4, backgroundColor: colors.bubbleOther },
  dim: { opacity: 0.5 },
  pressed: { transform: [{ scale: PRESSED_SCALE }] },
})
