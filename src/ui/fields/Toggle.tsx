import { useEffect } from 'react'
import { StyleSheet } from 'react-native'
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated'
import { spring } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'

const WIDTH = 44
const HEIGHT = 26
const THUMB = 20
const EDGE = (HEIGHT - THUMB) / 2
const TRAVEL = WIDTH - THUMB - 2 * EDGE

/** The face of a switch; whoever holds it hears the presses. */
export function Toggle({ on }: { on: boolean }) {
  const place = useSharedValue(Number(on))
  useEffect(() => {
    place.set(withSpring(Number(on), spring.snap))
  }, [on, place])
  const track = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(place.get(), [0, 1], [colors.chMuted, colors.accentDeep]),
  }))
  const thumb = useAnimatedStyle(() => ({ transform: [{ translateX: TRAVEL * place.get() }] }))
  return (
    <Animated.View style={[styles.track, track]}>
      <Animated.View style={[styles.thumb, thumb]} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  track: { width: WIDTH, height: HEIGHT, borderRadius: HEIGHT / 2, padding: EDGE },
  thumb: { width: THUMB, height: THUMB, borderRadius: THUMB / 2, backgroundColor: colors.textHeading },
})
