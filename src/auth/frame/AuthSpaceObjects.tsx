import { memo, useEffect } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, View, type ViewStyle } from 'react-native'
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useReduceMotion } from '@/ui/motion/motion'
import {
  driftAt,
  SPACE_OBJECT_DP,
  SPACE_POP_MS,
  type SpaceCorner,
  spacePhase,
  spacePlace,
  spacePopDelay,
} from './spaceRules'

interface SpaceObjectKind {
  name: string
  picture: ImageSourcePropType
  corner: SpaceCorner
  i: number
  /** Seconds of one drift. */
  t: number
}

const SPACE_OBJECTS: SpaceObjectKind[] = [
  { name: 'video_game', picture: require('../../../assets/auth/video_game.webp'), corner: 'tr', i: 0, t: 13 },
  { name: 'rocket', picture: require('../../../assets/auth/rocket.webp'), corner: 'tl', i: 1, t: 11 },
  { name: 'headphone', picture: require('../../../assets/auth/headphone.webp'), corner: 'br', i: 5, t: 15 },
  {
    name: 'party_popper',
    picture: require('../../../assets/auth/party_popper.webp'),
    corner: 'bl',
    i: 6,
    t: 12,
  },
]

const POP = { duration: SPACE_POP_MS, easing: Easing.bezier(0.34, 1.56, 0.64, 1) }
const POP_TURN = 40

/** Small pictures that drift in the corners of the sign-in screens. */
export const AuthSpaceObjects = memo(function AuthSpaceObjects({ langSwitch }: { langSwitch: boolean }) {
  const reduceMotion = useReduceMotion()
  const insets = useSafeAreaInsets()
  if (reduceMotion) return null
  return (
    <View aria-hidden style={styles.layer}>
      {SPACE_OBJECTS.map((o) => (
        <SpaceObject key={o.name} o={o} place={spacePlace(o.corner, insets, langSwitch)} />
      ))}
    </View>
  )
})

function SpaceObject({ o, place }: { o: SpaceObjectKind; place: ViewStyle }) {
  const pop = useSharedValue(0)
  const drift = useSharedValue(0)
  const phase = spacePhase(o.i, o.t)

  useEffect(() => {
    pop.set(withDelay(spacePopDelay(o.i), withTiming(1, POP)))
    drift.set(withRepeat(withTiming(1, { duration: o.t * 1000, easing: Easing.linear }), -1))
    return () => {
      cancelAnimation(pop)
      cancelAnimation(drift)
    }
  }, [o, pop, drift])

  const motion = useAnimatedStyle(() => {
    const { x, y, r } = driftAt(drift.get() + phase)
    const shown = pop.get()
    return {
      opacity: Math.min(1, Math.max(0, shown)),
      transform: [
        { translateX: x },
        { translateY: y },
        { rotate: `${r - (1 - shown) * POP_TURN}deg` },
        { scale: Math.max(0, shown) },
      ],
    }
  })

  return (
    <Animated.View style={[styles.object, place, motion]}>
      <Image source={o.picture} resizeMode="contain" fadeDuration={0} style={styles.picture} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  object: { position: 'absolute', width: SPACE_OBJECT_DP, height: SPACE_OBJECT_DP },
  picture: { width: '100%', height: '100%' },
})
