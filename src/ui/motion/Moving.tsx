import type { ReactNode } from 'react'
import Animated, { LayoutAnimationConfig } from 'react-native-reanimated'

/** A view that comes, goes and changes its place with the motions made by `layoutMotion`. */
export const Moving = Animated.View

/** What stands in it when it comes does not enter by itself, and does not leave by itself when it goes. */
export function MotionScope({ children }: { children: ReactNode }) {
  return (
    <LayoutAnimationConfig skipEntering skipExiting>
      {children}
    </LayoutAnimationConfig>
  )
}
