import type { EasingFunction, EasingFunctionFactory } from 'react-native-reanimated'
import type { SpringPreset } from './motion'

/** A distance in shares of the element's own size, at least so many units long. */
export interface OwnShare {
  share: number
  least?: number
}

export interface TimedRun {
  duration: number
  easing: EasingFunction | EasingFunctionFactory
  /** Rests on the target for a frame, with reduced motion too. */
  lands?: boolean
}

export type Run = TimedRun | SpringPreset

export interface Change {
  from: number | OwnShare
  to: number
  run: Run
}

/** How an element comes or goes, as plain data that each platform plays in its own way. */
export interface Appearance {
  opacity?: Change
  x?: Change
  y?: Change
  scale?: Change
}
