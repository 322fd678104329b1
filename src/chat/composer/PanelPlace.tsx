import { useEffect } from 'react'
import { StyleSheet } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { scheduleOnRN } from 'react-native-worklets'
import { useKeyboardMotion } from '@/platform/keyboard/keyboardMotion'
import { duration, easing, useReduceMotion } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'
import { useComposerInset } from '../screen/useComposerInset'
import type { PanelPlaceProps } from './panelPlaceTypes'

const IN = { duration: duration.short, easing: easing.outQuint }
const OUT = { duration: duration.fast, easing: easing.outQuint }

/** As high as the part of the panel that the keyboard does not fill, so that the composer stays put. */
export function PanelPlace({ open, height, overKeyboard, onGone, children }: PanelPlaceProps) {
  const { covered } = useKeyboardMotion()
  const { bottom } = useSafeAreaInsets()
  const floor = useComposerInset()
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
    // The keyboard's height is told without the system's bar; below the panel only the floor stays of that.
    const full = height + bottom - floor
    const raised = Math.max(0, covered.get() - floor)
    return { height: Math.max(0, reveal.get() * full - raised) }
  })
  return <Animated.View style={[styles.place, place]}>{children}</Animated.View>
}

const styles = StyleSheet.create({ place: { overflow: 'hidden', backgroundColor: colors.bgSecondary } })
