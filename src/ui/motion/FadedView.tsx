import { type ComponentProps, useRef } from 'react'
import type { View } from 'react-native'
import Animated from 'react-native-reanimated'
import { useInert } from '@/platform/keyboard/inert'

interface FadedViewProps extends Omit<ComponentProps<typeof Animated.View>, 'ref' | 'aria-hidden'> {
  away: boolean
}

/** A layer that stays drawn while it is out of sight, where no finger, key or screen reader finds it. */
export function FadedView({ away, pointerEvents = 'auto', ...rest }: FadedViewProps) {
  const view = useRef<View>(null)
  useInert(view, away)
  return (
    <Animated.View {...rest} ref={view} pointerEvents={away ? 'none' : pointerEvents} aria-hidden={away} />
  )
}
