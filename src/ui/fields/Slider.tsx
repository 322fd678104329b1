import { useEffect, useRef, useState } from 'react'
import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated'
import { haptic } from '@/ui/haptics'
import { crossedNotch } from '@/ui/motion/listMotionRules'
import { spring } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useMeasured } from '@/ui/useMeasured'
import { adjustable } from './adjustable'
import { sliderRatio, sliderValueAt } from './sliderRules'

const THUMB = 22
const HELD_SCALE = 1.15

interface SliderProps {
  value: number
  min: number
  max: number
  step?: number
  onChange: (value: number) => void
  /** Gets the last value once the finger lifts. */
  onCommit?: (value: number) => void
  format?: (value: number) => string
  showValue?: boolean
  accessibilityLabel: string
  /** The finger feels every multiple of it. */
  notchEvery?: number
}

export function Slider({
  value,
  min,
  max,
  step = 1,
  onChange,
  onCommit,
  format,
  showValue = true,
  accessibilityLabel,
  notchEvery,
}: SliderProps) {
  const [width, setWidth] = useState(0)
  const x = useSharedValue(0)
  const travel = useSharedValue(1)
  const held = useSharedValue(0)
  const touch = useRef({ left: 0, last: value, isDragging: false })
  const isPlaced = useRef(false)
  const ratio = sliderRatio(value, min, max)

  useEffect(() => {
    const length = Math.max(0, width - THUMB)
    travel.set(Math.max(1, length))
    if (width <= 0) return
    const target = ratio * length
    // A finger is followed at once; everything else glides.
    x.set(!isPlaced.current || touch.current.isDragging ? target : withSpring(target, spring.snap))
    isPlaced.current = true
  }, [ratio, width, travel, x])

  const moveTo = (pageX: number) => {
    const now = touch.current
    const next = sliderValueAt(pageX - now.left - THUMB / 2, width - THUMB, min, max, step)
    if (notchEvery && crossedNotch(now.last, next, notchEvery)) haptic('tick')
    now.last = next
    if (next !== value) onChange(next)
  }
  const start = ({ nativeEvent: { pageX, locationX } }: GestureResponderEvent) => {
    touch.current = { left: pageX - locationX, last: value, isDragging: false }
    held.set(withSpring(1, spring.press))
    moveTo(pageX)
    // Else the page would scroll as soon as the finger strays, and end the drag.
    return true
  }
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    touch.current.isDragging = true
    moveTo(nativeEvent.pageX)
  }
  const end = () => {
    touch.current.isDragging = false
    held.set(withSpring(0, spring.release))
    onCommit?.(touch.current.last)
  }
  const stepBy = (steps: number) => {
    const next = clamp(value + steps * step, min, max)
    if (next === value) return
    onChange(next)
    onCommit?.(next)
  }

  const thumb = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { scale: 1 + (HELD_SCALE - 1) * held.get() }],
  }))
  const fill = useAnimatedStyle(() => ({
    transform: [{ scaleX: clamp(x.get() / travel.get(), 0, 1) }],
  }))

  return (
    <View style={styles.row}>
      <View
        {...useMeasured((size) => setWidth(size.width))}
        {...adjustable({
          label: accessibilityLabel,
          now: value,
          min,
          max,
          text: format?.(value),
          onStep: stepBy,
        })}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={start}
        onResponderMove={move}
        onResponderRelease={end}
        onResponderTerminate={end}
        style={styles.area}
      >
        <View style={styles.track}>
          <Animated.View style={[styles.fill, fill]} />
        </View>
        <Animated.View style={[styles.thumb, thumb]} />
      </View>
      {format && showValue && <Text style={styles.value}>{format(value)}</Text>}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  area: { flex: 1, height: 40, cursor: 'pointer' },
  track: {
    position: 'absolute',
    left: THUMB / 2,
    right: THUMB / 2,
    top: 17,
    height: 6,
    borderRadius: 3,
    overflow: 'hidden',
    backgroundColor: colors.border,
    pointerEvents: 'none',
  },
  fill: {
    width: '100%',
    height: '100%',
    backgroundColor: colors.accentStrong,
    transformOrigin: 'left',
  },
  thumb: {
    position: 'absolute',
    left: 0,
    top: 9,
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    borderWidth: 3,
    borderColor: colors.accentStrong,
    backgroundColor: colors.textHeading,
    pointerEvents: 'none',
  },
  value: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    minWidth: 64,
    color: colors.textSecondary,
    fontVariant: ['tabular-nums'],
    textAlign: 'right',
  },
})
