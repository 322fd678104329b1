import {
  Keyframe,
  type KeyframeProps,
  LinearTransition,
  makeMutable,
  type ReanimatedKeyframe,
} from 'react-native-reanimated'
import type { Appearance, Change, OwnShare, Run, TimedRun } from './layoutMotionTypes'
import { duration, easing, type SpringPreset } from './motion'

/** A browser plays only keyframes, so every run is followed at these steps, in percent. */
const STEP = 5
/** Where a spring counts as arrived. */
const AT_REST = 0.002

function springLength({ stiffness, damping, mass }: SpringPreset): number {
  const decay = Math.min(damping / (2 * mass), Math.sqrt(stiffness / mass))
  return (-Math.log(AT_REST) / decay) * 1000
}

/** How far a spring from 0 to 1 has come; only springs that swing are used here. */
function springAt({ stiffness, damping, mass }: SpringPreset, ms: number): number {
  const decay = damping / (2 * mass)
  const swing = Math.sqrt(Math.max(1e-6, stiffness / mass - decay * decay))
  const t = ms / 1000
  return 1 - Math.exp(-decay * t) * (Math.cos(swing * t) + (decay / swing) * Math.sin(swing * t))
}

function eased({ duration: length, easing: ease }: TimedRun, ms: number): number {
  const curve = typeof ease === 'function' ? ease : ease.factory()
  return curve(Math.min(1, ms / length))
}

const lengthOf = (run: Run): number => ('stiffness' in run ? springLength(run) : run.duration)
const progressAt = (run: Run, ms: number): number => ('stiffness' in run ? springAt(run, ms) : eased(run, ms))

/** Shares of the own size stay for the browser to work out, at every step. */
function placed(from: number | OwnShare, to: number, progress: number): string {
  if (typeof from === 'number') return `${from + (to - from) * progress}px`
  const length = `max(${from.least ?? 0}px, ${Math.abs(from.share) * 100}%)`
  return `calc(${length} * ${Math.sign(from.share) * (1 - progress)} + ${to * progress}px)`
}

const valueAt = ({ from, to, run }: Change, ms: number): number => {
  const start = typeof from === 'number' ? from : 0
  return start + (to - start) * progressAt(run, ms)
}

function poseAt({ opacity, x, y, scale }: Appearance, ms: number): Omit<KeyframeProps, 'easing'> {
  const transform = [
    ...(x ? [{ translateX: placed(x.from, x.to, progressAt(x.run, ms)) }] : []),
    ...(y ? [{ translateY: placed(y.from, y.to, progressAt(y.run, ms)) }] : []),
    ...(scale ? [{ scale: valueAt(scale, ms) }] : []),
  ]
  return {
    ...(opacity && { opacity: Math.min(1, Math.max(0, valueAt(opacity, ms))) }),
    ...(transform.length > 0 && { transform: transform as KeyframeProps['transform'] }),
  }
}

function keyframes(appearance: Appearance): ReanimatedKeyframe {
  const changes = Object.values(appearance) as Change[]
  const length = Math.max(...changes.map((change) => lengthOf(change.run)))
  const poses: Record<number, KeyframeProps> = {}
  for (let percent = STEP; percent <= 100; percent += STEP) {
    poses[percent] = poseAt(appearance, (length * percent) / 100)
  }
  return new Keyframe({ ...poses, 0: poseAt(appearance, 0) }).duration(length)
}

export const entering = keyframes
export const exiting = keyframes

export const makeExitSwitch = () => makeMutable(false)
export type ExitSwitch = ReturnType<typeof makeExitSwitch>

/** Asked for its poses at the moment the exit starts. */
export function exitingWhile(allowed: ExitSwitch, appearance: Appearance): ReanimatedKeyframe {
  const visible = keyframes(appearance)
  const atOnce = new Keyframe({ 0: { opacity: 0 }, 100: { opacity: 0 } }).duration(1)
  const chosen = () => (allowed.get() ? visible : atOnce)
  return new Proxy(visible, { get: (_, key) => Reflect.get(chosen(), key) })
}

export const rowLayout = LinearTransition.duration(duration.base).easing(easing.list)
