import { type Ref, useState } from 'react'
import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated'
import { haptic, type HapticKind } from '@/ui/haptics'
import { spring } from './motion'

const AnimatedPressable = Animated.createAnimatedComponent(Pressable)

interface PressScaleOptions {
  /** Scale while fully pressed. */
  scaleTo?: number
  /** Opacity while fully pressed; left out, the element never dims. */
  pressedOpacity?: number
}

/** For controls that wire their own touches; `progress` runs from 0 at rest to 1 fully pressed. */
export function usePressScale({ scaleTo = 0.96, pressedOpacity }: PressScaleOptions = {}) {
  const progress = useSharedValue(0)
  const style = useAnimatedStyle(() => {
    const pressed = progress.get()
    const transform = [{ scale: 1 - (1 - scaleTo) * pressed }]
    if (pressedOpacity === undefined) return { transform }
    // The release swings below 0: the element may grow for a moment, but not glow.
    return { transform, opacity: Math.min(1, 1 - (1 - pressedOpacity) * pressed) }
  })
  return {
    style,
    progress,
    onPressIn: () => progress.set(withSpring(1, spring.press)),
    onPressOut: () => progress.set(withSpring(0, spring.release)),
  }
}

export interface PressScaleProps extends Omit<PressableProps, 'style'>, PressScaleOptions {
  ref?: Ref<View>
  /** Felt on press. */
  haptic?: HapticKind
  /** Felt on a long press: 'longPress' when left out, none when null or false. */
  longPressHaptic?: HapticKind | null | false
  style?: StyleProp<ViewStyle> | ((state: { pressed: boolean; hovered: boolean }) => StyleProp<ViewStyle>)
}

/** The pressable behind nearly every button, chip and card: it shrinks under the finger and springs back. */
export function PressScale({
  scaleTo = 0.96,
  pressedOpacity,
  haptic: pressHaptic,
  longPressHaptic = 'longPress',
  style,
  onPressIn,
  onPressOut,
  onPress,
  onLongPress,
  ...rest
}: PressScaleProps) {
  const scale = usePressScale({ scaleTo, pressedOpacity })
  const [pressed, setPressed] = useState(false)
  const styled = typeof style === 'function'
  const own = styled ? style({ pressed, hovered: false }) : style
  const moves = scaleTo !== 1 || pressedOpacity !== undefined

  const pressIn = (event: GestureResponderEvent) => {
    scale.onPressIn()
    if (styled) setPressed(true)
    onPressIn?.(event)
  }
  const pressOut = (event: GestureResponderEvent) => {
    scale.onPressOut()
    if (styled) setPressed(false)
    onPressOut?.(event)
  }
  const press = (event: GestureResponderEvent) => {
    if (pressHaptic) haptic(pressHaptic)
    onPress?.(event)
  }
  const longPress = (event: GestureResponderEvent) => {
    if (longPressHaptic) haptic(longPressHaptic)
    onLongPress?.(event)
  }

  return (
    <AnimatedPressable
      {...rest}
      onPressIn={pressIn}
      onPressOut={pressOut}
      onPress={onPress ? press : undefined}
      onLongPress={onLongPress ? longPress : undefined}
      style={moves ? [own, scale.style] : own}
    />
  )
}
