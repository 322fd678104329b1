import {
  type EntryAnimationsValues,
  type ExitAnimationsValues,
  type LayoutAnimation,
  type LayoutAnimationsValues,
  ReduceMotion,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import type { Appearance, Change, OwnShare, Run } from './layoutMotionTypes'
import { duration, easing, type SpringPreset } from './motion'
import { atTarget, LAND_HOLD_MS } from './motionRules'

const MOVE = { duration: duration.base, easing: easing.list }
const LAND = { duration: LAND_HOLD_MS, easing: atTarget, reduceMotion: ReduceMotion.Never }

function landed(target: number) {
  'worklet'
  return withSequence(withTiming(target, MOVE), withTiming(target, LAND))
}

function startOf(from: number | OwnShare, size: number): number {
  'worklet'
  if (typeof from === 'number') return from
  const length = Math.max(from.least ?? 0, Math.abs(from.share) * size)
  return from.share < 0 ? -length : length
}

function played(to: number, run: Run) {
  'worklet'
  if ('stiffness' in run) return withSpring(to, run)
  return run.lands ? landed(to) : withTiming(to, run)
}

function described(appearance: Appearance, width: number, height: number): LayoutAnimation {
  'worklet'
  const { opacity, x, y, scale } = appearance
  const moves: [string, Change, number][] = []
  if (x) moves.push(['translateX', x, width])
  if (y) moves.push(['translateY', y, height])
  if (scale) moves.push(['scale', scale, 1])
  return {
    initialValues: {
      ...(opacity && { opacity: startOf(opacity.from, 1) }),
      ...(moves.length > 0 && {
        transform: moves.map(([name, change, size]) => ({ [name]: startOf(change.from, size) })),
      }),
    },
    animations: {
      ...(opacity && { opacity: played(opacity.to, opacity.run) }),
      ...(moves.length > 0 && {
        transform: moves.map(([name, change]) => ({ [name]: played(change.to, change.run) })),
      }),
    },
  } as LayoutAnimation
}

/** The motions below are played by `Moving`. */
export function entering(appearance: Appearance) {
  return ({ targetWidth, targetHeight }: EntryAnimationsValues): LayoutAnimation => {
    'worklet'
    return described(appearance, targetWidth, targetHeight)
  }
}

export function exiting(appearance: Appearance) {
  return ({ currentWidth, currentHeight }: ExitAnimationsValues): LayoutAnimation => {
    'worklet'
    return described(appearance, currentWidth, currentHeight)
  }
}

function moved(values: LayoutAnimationsValues, to: (target: number) => number): LayoutAnimation {
  'worklet'
  return {
    initialValues: {
      originX: values.currentOriginX,
      originY: values.currentOriginY,
      width: values.currentWidth,
      height: values.currentHeight,
    },
    animations: {
      originX: to(values.targetOriginX),
      originY: to(values.targetOriginY),
      width: to(values.targetWidth),
      height: to(values.targetHeight),
    },
  }
}

/** For elements that move or change their size between two layouts. */
export function rowLayout(values: LayoutAnimationsValues): LayoutAnimation {
  'worklet'
  return moved(values, landed)
}

export const springLayout = (config: SpringPreset) => (values: LayoutAnimationsValues) => {
  'worklet'
  return moved(values, (target) => withSpring(target, config))
}
