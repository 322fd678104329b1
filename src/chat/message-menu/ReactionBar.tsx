import { useEffect, useRef } from 'react'
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import Animated, {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import type { Point } from '@/chat/bubbleTypes'
import { reactionPopDelay } from '@/chat/chatMotionRules'
import { t } from '@/i18n/text'
import { easing, spring } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { PressScale } from '@/ui/motion/PressScale'
import { measureAnchor } from '@/ui/popover/anchor'
import { accentA, colors, shadows } from '@/ui/theme'
import { barBox, fingerHover } from './menuFinger'
import { REACTION_EMOJIS } from './reactionEmojis'

const COUNT = REACTION_EMOJIS.length
const POP = { duration: 150, easing: easing.outQuint }
const HOVER_RISE = 8
const HOVER_GROW = 0.35
/** The bar grows with the menu until the first; the second heeds a menu that moved after that. */
const MEASURE_MS = [290, 650]
/** Beside the emojis: the row's space, the border and the least distance to the window's edges. */
const ROOM = 30

interface ReactionBarProps {
  /** The user's own reaction, if any. */
  mine: string | null
  /** Where the bar grows from, as a share of its width. */
  pivot: number
  /** The menu's entrance, from 0 to 1. */
  progress: SharedValue<number>
  /** `from` is the middle of the picked emoji in the window. */
  onPick: (emoji: string, from: Point | null) => void
}

/** The emojis above a message's menu, for a tap and for the finger that still rests from the long press. */
export function ReactionBar({ mine, pivot, progress, onPick }: ReactionBarProps) {
  const { width } = useWindowDimensions()
  const slot = clamp(Math.floor((width - ROOM) / COUNT), 32, 40)
  const row = useRef<View>(null)

  useEffect(() => {
    let shown = true
    const measure = async () => {
      const box = await measureAnchor(row.current)
      if (shown && box?.width) barBox.set({ ...box, count: COUNT })
    }
    const timers = MEASURE_MS.map((ms) => setTimeout(measure, ms))
    return () => {
      shown = false
      timers.forEach(clearTimeout)
    }
  }, [])

  const pillStyle = useAnimatedStyle(() => ({
    transform: [{ scaleX: 0.3 + 0.7 * Math.min(1, progress.get()) }],
  }))
  const origin = { transformOrigin: `${Math.round(pivot * 100)}% 50%` }
  return (
    <View style={styles.bar} testID="reaction-bar">
      <Animated.View style={[styles.pill, origin, pillStyle]} />
      <View ref={row} style={styles.row}>
        {REACTION_EMOJIS.map((emoji, index) => (
          <Slot
            key={emoji}
            emoji={emoji}
            index={index}
            size={slot}
            delay={reactionPopDelay(index, COUNT, pivot)}
            isMine={emoji === mine}
            onPick={onPick}
          />
        ))}
      </View>
    </View>
  )
}

interface SlotProps {
  emoji: string
  index: number
  size: number
  delay: number
  isMine: boolean
  onPick: ReactionBarProps['onPick']
}

function Slot({ emoji, index, size, delay, isMine, onPick }: SlotProps) {
  const view = useRef<View>(null)
  const pop = useSharedValue(0)
  const hover = useSharedValue(0)

  useEffect(() => pop.set(withDelay(delay, withTiming(1, POP))), [pop, delay])
  useAnimatedReaction(
    () => fingerHover.get() === index,
    (hovered, before) => {
      if (hovered !== (before ?? false)) hover.set(withSpring(hovered ? 1 : 0, spring.snap))
    },
  )
  const style = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.5 * pop.get()),
    transform: [
      { translateY: -HOVER_RISE * hover.get() },
      { scale: pop.get() * (1 + HOVER_GROW * hover.get()) },
    ],
  }))

  const press = async () => {
    const box = await measureAnchor(view.current)
    onPick(emoji, box?.width ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : null)
  }
  const shape = { width: size, height: size, borderRadius: size / 2 }
  return (
    <Animated.View ref={view} style={style}>
      <PressScale
        scaleTo={0.85}
        hitSlop={2}
        accessibilityRole="button"
        accessibilityLabel={`${t('chat.react')} ${emoji}`}
        aria-selected={isMine}
        onPress={press}
        style={[styles.slot, shape, isMine && styles.mine]}
      >
        <Text allowFontScaling={false} style={{ fontSize: Math.round(0.6 * size), lineHeight: size }}>
          {emoji}
        </Text>
      </PressScale>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  bar: { alignSelf: 'flex-start' },
  pill: {
    ...StyleSheet.absoluteFill,
    borderRadius: 26,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
  row: { flexDirection: 'row', paddingHorizontal: 6, paddingVertical: 4 },
  slot: { alignItems: 'center', justifyContent: 'center' },
  mine: { backgroundColor: accentA(0.18) },
})
