import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated'
import { gradientFill } from '@/platform/views/gradient'
import { FadedView } from '@/ui/motion/FadedView'
import { colors } from '@/ui/theme'
import { useMeasured } from '@/ui/useMeasured'
import type { Chrome } from './useChrome'

/** As dark as the words need it: somebody before a window is as good as white. */
const EDGES = {
  top: {
    way: -14,
    scrim: 'linear-gradient(180deg, rgba(0,0,0,0.55), rgba(0,0,0,0.5) 50%, rgba(0,0,0,0))',
    reach: '170%',
  },
  bottom: {
    way: 24,
    scrim: 'linear-gradient(0deg, rgba(0,0,0,0.6), rgba(0,0,0,0.5) 40%, rgba(0,0,0,0))',
    reach: '160%',
  },
} as const

interface ChromeBlockProps {
  edge: keyof typeof EDGES
  chrome: Chrome
  /** 1 over a picture that fills the screen, 0 over tiles. */
  overVideo: SharedValue<number>
  onHeight: (height: number) => void
  children: ReactNode
}

/** The header, or the buttons: solid over the tiles, on a soft shade over video. */
export function ChromeBlock({ edge, chrome, overVideo, onHeight, children }: ChromeBlockProps) {
  const { way, scrim, reach } = EDGES[edge]
  const { progress, isShown } = chrome
  const measured = useMeasured(({ height }) => onHeight(Math.round(height)))
  const fade = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * way }],
  }))
  const solid = useAnimatedStyle(() => ({ opacity: 1 - overVideo.get() }))
  const shade = useAnimatedStyle(() => ({ opacity: overVideo.get() }))
  return (
    <FadedView away={!isShown} pointerEvents="box-none" style={[styles.block, { [edge]: 0 }, fade]}>
      <Animated.View
        pointerEvents="none"
        style={[styles.shade, { [edge]: 0, height: reach }, gradientFill(scrim), shade]}
      />
      <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.solid, solid]} />
      <View {...measured} pointerEvents="box-none">
        {children}
      </View>
    </FadedView>
  )
}

const styles = StyleSheet.create({
  block: { position: 'absolute', left: 0, right: 0 },
  shade: { position: 'absolute', left: 0, right: 0 },
  solid: { backgroundColor: colors.bgPrimary },
})
