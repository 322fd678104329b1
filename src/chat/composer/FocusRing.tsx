import { StyleSheet } from 'react-native'
import { TransitionView } from '@/platform/views/TransitionView'
import { duration } from '@/ui/motion/motion'
import { transition } from '@/ui/motion/transition'
import { colors } from '@/ui/theme'

/** Around the parent while one writes or speaks in it. */
export function FocusRing({ on, color = colors.composerBorderFocus }: { on: boolean; color?: string }) {
  return (
    <TransitionView
      style={[styles.ring, { opacity: on ? 1 : 0, borderColor: color }, transition('opacity', duration.fast)]}
    />
  )
}

const styles = StyleSheet.create({
  ring: {
    ...StyleSheet.absoluteFill,
    borderRadius: 20,
    borderWidth: 1,
    pointerEvents: 'none',
  },
})
