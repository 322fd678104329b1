import { type ReactNode, useEffect } from 'react'
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { useLatest } from '@/ui/useLatest'
import { duration, easing } from './motion'
import { useHeld, usePresence } from './usePresence'

/** Standing open, the block may grow as it likes. */
const NO_LIMIT = 100_000

interface RevealProps {
  visible: boolean
  children?: ReactNode
  /** The edge that the block is attached to. */
  from?: 'top' | 'bottom'
  /** Opens the layout as smoothly as it closes it. */
  grows?: boolean
  style?: StyleProp<ViewStyle>
  /** The block has collapsed. */
  onHidden?: () => void
}

/** Shows a bar or banner at once, and closes the layout over it smoothly when it goes. */
export function Reveal({ visible, children, from = 'top', grows, style, onHidden }: RevealProps) {
  const [present, finish] = usePresence(visible)
  const content = useHeld(children, visible)
  const collapsed = useLatest(() => {
    finish()
    onHidden?.()
  })
  if (!present) return null
  return (
    <RevealBody
      visible={visible}
      fromTop={from === 'top'}
      grows={grows}
      style={style}
      onCollapsed={collapsed}
    >
      {content}
    </RevealBody>
  )
}

interface RevealBodyProps extends Pick<RevealProps, 'visible' | 'grows' | 'style' | 'children'> {
  fromTop: boolean
  onCollapsed: () => void
}

function RevealBody({ visible, fromTop, grows = false, style, onCollapsed, children }: RevealBodyProps) {
  const progress = useSharedValue(grows ? 0 : 1)
  const resting = useSharedValue(!grows)
  const height = useSharedValue(0)

  useEffect(() => {
    if (visible) {
      if (progress.get() >= 1 && resting.get()) return
      resting.set(false)
      progress.set(
        withTiming(1, { duration: duration.base, easing: easing.list }, (finished) => {
          if (finished) resting.set(true)
        }),
      )
      return
    }
    resting.set(false)
    progress.set(
      withTiming(0, { duration: duration.short, easing: easing.list }, (finished) => {
        if (finished) scheduleOnRN(onCollapsed)
      }),
    )
  }, [visible, onCollapsed, progress, resting])

  const clip = useAnimatedStyle(() => ({
    maxHeight: resting.get() ? NO_LIMIT : height.get() * progress.get(),
  }))
  const shift = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.5 * progress.get()),
    transform: [{ translateY: (1 - progress.get()) * height.get() * (fromTop ? -0.6 : 0.25) }],
  }))
  const measure = (event: LayoutChangeEvent) => height.set(event.nativeEvent.layout.height)

  return (
    <Animated.View style={[styles.clip, style, clip]} pointerEvents={visible ? 'box-none' : 'none'}>
      <Animated.View style={shift} pointerEvents="box-none">
        <View onLayout={measure} pointerEvents="box-none" style={styles.content}>
          {children}
        </View>
      </Animated.View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  clip: { overflow: 'hidden' },
  // Keeps its full height inside the narrowing clip.
  content: { flexShrink: 0 },
})
