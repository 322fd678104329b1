import { useEffect } from 'react'
import { StyleSheet } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { scheduleOnRN } from 'react-native-worklets'
import { useKeyboardMotion } from '@/platform/keyboardMotion'
import { duration, easing, useReduceMotion } from '@/ui/motion'
import type { PanelPlaceProps } from './panelPlaceTypes'

const IN = { duration: duration.short, easing: easing.outQuint }
const OUT = { duration: duration.fast, easing: easing.outQuint }

/** As high as the part of the panel that the keyboard does not fill, so that the composer stays put. */
export function PanelPlace({ open, height, overKeyboard, onGone, children }: PanelPlaceProps) {
  const { progress, covered } = useKeyboardMotion()
  const { bottom } = useSafeAreaInsets()
  const still = useReduceMotion()
  const reveal = useSharedValue(0)

  useEffect(() => {
    if (open) {
      reveal.set(overKeyboard || still ? 1 : withTiming(1, IN))
    } else if (still) {
      onGone()
    } else {
      reveal.set(
        withTiming(0, OUT, (finished) => {
          if (finished) scheduleOnRN(onGone)
        }),
      )
    }
  }, [open, overKeyboard, still, reveal, onGone])

  const place = useAnimatedStyle(() => {
    // The keyboard covers the system's bar, too, above which the panel ends.
    const taken = covered.get() - progress.get() * bottom
    return { height: Math.max(0, reveal.get() * height - taken) }
  })
  return <Animated.View style={[styles.place, place]}>{children}</Animated.View>
}

const styles = StyleSheet.create({ place: { overflow: 'hidden' } })
