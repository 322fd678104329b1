import { type ReactNode, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { duration, easing, useReduceMotion } from '@/ui/motion/motion'
import { useHeld, usePresence } from '@/ui/motion/usePresence'

/** As the messages above it move. */
const ROOM = { duration: duration.base, easing: easing.list }

interface FoldProps {
  open: boolean
  height: number
  children: ReactNode
}

/** Makes room for a bar bit by bit, so that what stands above it does not jump. */
export function Fold({ open, height, children }: FoldProps) {
  const [present, gone] = usePresence(open)
  const content = useHeld(children, open)
  if (!present) return null
  return (
    <FoldBody open={open} height={height} onGone={gone}>
      {content}
    </FoldBody>
  )
}

function FoldBody({ open, height, onGone, children }: FoldProps & { onGone: () => void }) {
  const still = useReduceMotion()
  const progress = useSharedValue(still ? 1 : 0)
  useEffect(() => {
    if (still) {
      progress.set(open ? 1 : 0)
      if (!open) onGone()
      return
    }
    progress.set(
      withTiming(open ? 1 : 0, ROOM, (finished) => {
        if (finished && !open) scheduleOnRN(onGone)
      }),
    )
  }, [open, still, progress, onGone])
  const room = useAnimatedStyle(() => ({ height: progress.get() * height, opacity: progress.get() }))
  return (
    <Animated.View pointerEvents={open ? 'auto' : 'none'} style={[styles.fold, room]}>
      <View style={{ height }}>{children}</View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({ fold: { overflow: 'hidden' } })
