import type { ViewStyle } from 'react-native'

/**
 * Lets later changes of a style run over time in a `TransitionView`. It costs a resting view nothing, which
 * an animated value would.
 */
export function transition(
  property: 'opacity' | 'transform' | 'all',
  ms: number,
  timing: 'ease-out' | 'ease-in' | 'ease-in-out' | 'linear' = 'ease-out',
): ViewStyle {
  return {
    transitionProperty: property,
    transitionDuration: `${ms}ms`,
    transitionTimingFunction: timing,
  } as ViewStyle
}
