import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle } from 'react-native-reanimated'
import { swipeReplyProgress } from '@/chat/chatMotionRules'
import { Icon } from '@/ui/Icon'
import { colors, whiteA } from '@/ui/theme'
import type { ReplySwipe } from './bubbleTouchTypes'

const SIZE = 32

/** Follows a bubble that is drawn aside, and fills once letting go replies. */
export function SwipeReplyIcon({ tx, fill }: ReplySwipe) {
  const follow = useAnimatedStyle(() => {
    const progress = swipeReplyProgress(tx.get())
    return {
      opacity: progress,
      transform: [{ translateX: Math.max(-6, 46 + tx.get()) }, { scale: 0.6 + 0.4 * progress }],
    }
  })
  const armed = useAnimatedStyle(() => ({
    opacity: fill.get(),
    transform: [{ scale: 0.4 + 0.6 * fill.get() }],
  }))
  return (
    <View style={styles.place}>
      <Animated.View style={[styles.circle, follow]}>
        <Animated.View style={[styles.disc, armed]} />
        {/* A view of its own, or a browser draws the disc over it. */}
        <View>
          <Icon name="reply" size={17} color={colors.textHeading} />
        </View>
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    top: 0,
    right: 14,
    bottom: 0,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  circle: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SIZE / 2,
    backgroundColor: whiteA(0.08),
  },
  disc: { ...StyleSheet.absoluteFill, borderRadius: SIZE / 2, backgroundColor: colors.accentStrong },
})
