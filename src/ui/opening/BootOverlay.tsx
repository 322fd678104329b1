import { useCallback, useEffect, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import Animated, { ReduceMotion, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { foreground } from '@/platform/device/foreground'
import { nativeSplash } from '@/platform/screen/nativeSplash'
import type { LottiePlayer, LottieViewType } from '@/platform/views/lottieTypes'
import { easing } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'
import { BootRun } from './bootRun'
import { BOOT_TIMING, bootBox } from './bootSplashRules'
import { prepareLogoSound } from './logoSound'

const BOX = bootBox()
const GROWN = 1.04
const FADE_OUT = {
  duration: BOOT_TIMING.fadeOutMs,
  easing: easing.outQuint,
  reduceMotion: ReduceMotion.Never,
}

interface BootOverlayProps {
  ready: boolean
  Lottie: LottieViewType
  onGiveUp(): void
  onGone(): void
}

/** Takes over from the native splash with the same cat at the same place, and brings it to life. */
export function BootOverlay({ ready, Lottie, onGiveUp, onGone }: BootOverlayProps) {
  // Read when it is first drawn: most starts after the first need no animation.
  const [source] = useState<object>(() => require('../../../assets/logo.json'))
  const [leaving, setLeaving] = useState(false)
  const player = useRef<LottiePlayer>(null)
  const run = useRef<BootRun>(null)
  const fade = useSharedValue(1)
  const grow = useSharedValue(1)

  const leave = useCallback(() => {
    setLeaving(true)
    grow.set(withTiming(GROWN, FADE_OUT))
    fade.set(withTiming(0, FADE_OUT, () => scheduleOnRN(onGone)))
  }, [fade, grow, onGone])

  useEffect(() => {
    const sound = prepareLogoSound()
    const started = new BootRun({
      hideNativeSplash: () => nativeSplash.hide(),
      play: (from, to) => player.current?.play(from, to),
      startSound: () => sound?.start(),
      stopSound: () => sound?.stop(),
      leave,
      giveUp: onGiveUp,
    })
    run.current = started
    const unlisten = foreground.listen((active) => {
      if (!active) started.background()
    })
    return () => {
      unlisten()
      started.end()
      sound?.release()
    }
  }, [leave, onGiveUp])

  useEffect(() => {
    if (ready) run.current?.setReady()
  }, [ready])

  const coverStyle = useAnimatedStyle(() => ({ opacity: fade.get() }))
  const logoStyle = useAnimatedStyle(() => ({ transform: [{ scale: grow.get() }] }))

  return (
    <Animated.View
      aria-hidden
      testID="boot-splash"
      style={[styles.cover, { pointerEvents: leaving ? 'none' : 'auto' }, coverStyle]}
    >
      <Animated.View style={logoStyle}>
        <Lottie
          ref={player}
          source={source}
          width={BOX.width}
          height={BOX.height}
          onLoaded={() => run.current?.loaded()}
          onFailed={() => run.current?.failed()}
          onFinished={() => run.current?.finished()}
        />
      </Animated.View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.bgPrimary,
  },
})
