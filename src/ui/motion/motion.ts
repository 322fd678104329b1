import { useSyncExternalStore } from 'react'
import { Easing } from 'react-native-reanimated'
import { systemReduceMotion } from '@/platform/device/reduceMotion'

/** Ease-out of the back curve: passes 1 and settles back, further the larger the amount. */
export function overshoot(amount: number): (t: number) => number {
  'worklet'
  return (t) => {
    'worklet'
    const u = 1 - t
    return 1 - u * u * ((amount + 1) * u - amount)
  }
}

const decel = (t: number): number => {
  'worklet'
  return 1 - (1 - t) * (1 - t)
}

const accel = (t: number): number => {
  'worklet'
  return t * t
}

const accelDecel = (t: number): number => {
  'worklet'
  return (1 - Math.cos(Math.PI * t)) / 2
}

/** For timed animations. */
export const easing = {
  outQuint: Easing.bezier(0.23, 1, 0.32, 1),
  list: Easing.bezier(0.199, 0.011, 0.279, 0.91),
  standard: Easing.bezier(0.25, 0.1, 0.25, 1),
  out: Easing.bezier(0, 0, 0.58, 1),
  in: Easing.bezier(0.42, 0, 1, 1),
  inOut: Easing.bezier(0.42, 0, 0.58, 1),
  decel,
  decel15: overshoot(0),
  accel,
  accelDecel,
  emphasizedDecelerate: Easing.bezier(0.05, 0.7, 0.1, 1),
  emphasizedAccelerate: Easing.bezier(0.3, 0, 0.8, 0.15),
  m3Standard: Easing.bezier(0.2, 0, 0, 1),
  m3StandardDecelerate: Easing.bezier(0, 0, 0, 1),
  m3Legacy: Easing.bezier(0.4, 0, 0.2, 1),
} as const

/** Plain functions of progress, for per-frame code that eases by itself. */
export const curve = {
  outQuint: Easing.bezierFn(0.23, 1, 0.32, 1),
  list: Easing.bezierFn(0.199, 0.011, 0.279, 0.91),
  standard: Easing.bezierFn(0.25, 0.1, 0.25, 1),
  out: Easing.bezierFn(0, 0, 0.58, 1),
  in: Easing.bezierFn(0.42, 0, 1, 1),
  decel,
} as const

export const duration = {
  press: 60,
  tick: 100,
  fast: 150,
  short: 220,
  base: 250,
  scrim: 320,
  sheetIn: 400,
  sheetOut: 250,
  highlightIn: 150,
  highlightHold: 550,
  highlightOut: 300,
  m3: {
    short1: 50,
    short2: 100,
    short3: 150,
    short4: 200,
    medium1: 250,
    medium2: 300,
    medium3: 350,
    medium4: 400,
    long1: 450,
    long2: 500,
    long3: 550,
    long4: 600,
  },
} as const

export interface SpringPreset {
  stiffness: number
  damping: number
  mass: number
}

export const spring = {
  snap: { stiffness: 1500, damping: 77, mass: 1 },
  selector: { stiffness: 1500, damping: 58, mass: 1 },
  pop: { stiffness: 400, damping: 20, mass: 1 },
  toast: { stiffness: 400, damping: 32, mass: 1 },
  soft: { stiffness: 200, damping: 28, mass: 1 },
  fastSpatial: { stiffness: 1400, damping: 67, mass: 1 },
  defaultSpatial: { stiffness: 700, damping: 48, mass: 1 },
  slowSpatial: { stiffness: 300, damping: 31, mass: 1 },
  fastEffects: { stiffness: 3800, damping: 123, mass: 1 },
  defaultEffects: { stiffness: 1600, damping: 80, mass: 1 },
  expressive: { stiffness: 380, damping: 31, mass: 1 },
  expressiveFast: { stiffness: 800, damping: 34, mass: 1 },
  press: { stiffness: 1400, damping: 67, mass: 1 },
  release: { stiffness: 600, damping: 22, mass: 1 },
} as const satisfies Record<string, SpringPreset>

export const timing = {
  dim: { duration: duration.scrim, easing: easing.outQuint },
  menuIn: { duration: duration.base, easing: overshoot(0.5) },
  menuOut: { duration: duration.short, easing: easing.accel },
  sheetIn: { duration: duration.sheetIn, easing: easing.outQuint },
  sheetOut: { duration: duration.sheetOut, easing: easing.out },
  fadeIn: { duration: duration.fast, easing: easing.outQuint },
  fadeOut: { duration: duration.fast, easing: easing.accel },
  list: { duration: duration.base, easing: easing.list },
} as const

/** The spring started at the finger's release velocity. */
export function springTo(config: SpringPreset, velocity: number): SpringPreset & { velocity: number } {
  'worklet'
  return { ...config, velocity }
}

/** null until the system has answered. */
let reduced: boolean | null = null
const listeners = new Set<() => void>()

function setReduced(value: boolean): void {
  if (value === reduced) return
  reduced = value
  for (const listener of [...listeners]) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

systemReduceMotion.listen(setReduced)
systemReduceMotion.ask().then(setReduced, () => undefined)

/** Whether the user asked the system to reduce motion; false until it answers. */
export const reduceMotionNow = (): boolean => reduced === true
export const reduceMotionKnown = (): boolean | null => reduced

export const useReduceMotion = (): boolean =>
  useSyncExternalStore(subscribe, reduceMotionNow, reduceMotionNow)
export const useReduceMotionKnown = (): boolean | null =>
  useSyncExternalStore(subscribe, reduceMotionKnown, reduceMotionKnown)
