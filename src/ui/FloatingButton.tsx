import { StyleSheet } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { BusyButton, type BusyButtonProps } from './BusyButton'
import { colors } from './theme'

const HEIGHT = 50
const GAP = 20
/** What a list keeps free below its last row, beside the system's own bar. */
export const FLOATING_ROOM = HEIGHT + 2 * GAP + 10

const slideIn = entering({
  y: { from: HEIGHT + 2 * GAP, to: 0, run: { duration: duration.base, easing: easing.outQuint } },
})
const slideOut = exiting({
  y: { from: 0, to: HEIGHT + 2 * GAP, run: { duration: duration.fast, easing: easing.accel } },
})

interface FloatingButtonProps extends BusyButtonProps {
  /** Comes and goes from below, for a button that is not always there. */
  slides?: boolean
}

/** A wide button over the end of a list. */
export function FloatingButton({ slides = false, style, ...button }: FloatingButtonProps) {
  const { bottom } = useSafeAreaInsets()
  return (
    <Moving
      entering={slides ? slideIn : undefined}
      exiting={slides ? slideOut : undefined}
      style={[styles.place, { bottom: GAP + bottom }]}
    >
      <BusyButton {...button} style={[styles.button, style]} />
    </Moving>
  )
}

const styles = StyleSheet.create({
  // A dimmed button lets no rows shine through.
  place: {
    position: 'absolute',
    left: GAP,
    right: GAP,
    maxWidth: 560,
    marginHorizontal: 'auto',
    borderRadius: 14,
    backgroundColor: colors.bgPrimary,
  },
  button: { height: HEIGHT, borderRadius: 14 },
})
