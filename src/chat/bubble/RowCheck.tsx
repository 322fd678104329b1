import { Pressable, StyleSheet, View } from 'react-native'
import { replySnippet } from '@/chat/texts/replySnippet'
import type { Message } from '@/messaging/messages/records'
import { TransitionView } from '@/platform/views/TransitionView'
import { Icon } from '@/ui/Icon'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { transition } from '@/ui/motion/transition'
import { colors } from '@/ui/theme'

const SIZE = 22
const IN = { duration: 200, easing: easing.out }
const OUT = { duration: 200, easing: easing.in }

const checkIn = entering({
  opacity: { from: 0, to: 1, run: IN },
  x: { from: -18, to: 0, run: IN },
  scale: { from: 0.6, to: 1, run: IN },
})
const checkOut = exiting({
  opacity: { from: 1, to: 0, run: OUT },
  x: { from: 0, to: -18, run: OUT },
  scale: { from: 1, to: 0.6, run: OUT },
})

interface RowCheckProps {
  message: Message
  selected: boolean
  onToggle?: (message: Message) => void
}

/** Lies over a row while messages are selected: the whole row is its checkbox. */
export function RowCheck({ message, selected, onToggle }: RowCheckProps) {
  return (
    <>
      <Moving entering={checkIn} exiting={checkOut} style={styles.check}>
        <View style={styles.ring} />
        <TransitionView style={[styles.disc, !selected && styles.off]}>
          <Icon name="check" size={14} color={colors.composerOnAccent} strokeWidth={3} />
        </TransitionView>
      </Moving>
      <Pressable
        accessibilityRole="checkbox"
        aria-checked={selected}
        accessibilityLabel={replySnippet(message)}
        onPress={() => onToggle?.(message)}
        style={styles.row}
      />
    </>
  )
}

const circle = { ...StyleSheet.absoluteFill, borderRadius: SIZE / 2 }

const styles = StyleSheet.create({
  // The focus ring stands inside: the next row would cover it.
  row: { ...StyleSheet.absoluteFill, outlineOffset: -2 },
  check: { position: 'absolute', left: 12, top: '50%', width: SIZE, height: SIZE, marginTop: -SIZE / 2 },
  ring: { ...circle, borderWidth: 2, borderColor: colors.textMuted },
  disc: {
    ...circle,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accent,
    ...transition('all', duration.short),
  },
  off: { opacity: 0, transform: [{ scale: 0.3 }] },
})
