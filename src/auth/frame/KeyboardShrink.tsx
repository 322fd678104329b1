import type { ReactNode } from 'react'
import type { LayoutChangeEvent, ViewProps } from 'react-native'
import Animated, { type DerivedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated'
import { type Shrink, shrunk } from '@/auth/authScreenRules'

interface KeyboardShrinkProps extends Shrink {
  progress: DerivedValue<number>
  pointerEvents?: ViewProps['pointerEvents']
  children?: ReactNode
}

/** Gives its place to the form while the keyboard is open. */
export function KeyboardShrink({
  progress,
  pointerEvents,
  children,
  to,
  scale,
  fade,
  minHeight,
}: KeyboardShrinkProps) {
  const height = useSharedValue(0)
  const style = useAnimatedStyle(() =>
    // An object made outside would set up the motion again with every render.
    shrunk({ to, scale, fade, minHeight }, height.get(), progress.get()),
  )
  const measure = (event: LayoutChangeEvent) => height.set(event.nativeEvent.layout.height)
  return (
    <Animated.View
      onLayout={measure}
      pointerEvents={pointerEvents}
      style={[{ transformOrigin: 'top' }, style]}
    >
      {children}
    </Animated.View>
  )
}
