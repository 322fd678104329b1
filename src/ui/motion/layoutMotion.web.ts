import type { Appearance, Change, Run, TimedRun } from './layoutMotionTypes'
import { duration, easing, type SpringPreset } from './motion'

/** A motion as the browser plays it. */
export interface Played {
  frames: Keyframe[]
  duration: number
}

/** Every run is followed in this many steps. */
const STEPS = 20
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

/** Shares of the own size stay for the browser to work out. */
function distance({ from, to, run }: Change, ms: number): string {
  const progress = progressAt(run, ms)
  if (typeof from === 'number') return `${from + (to - from) * progress}px`
  const length = `max(${from.least ?? 0}px, ${Math.abs(from.share) * 100}%)`
  return `calc(${length} * ${Math.sign(from.share) * (1 - progress)} + ${to * progress}px)`
}

function valueAt({ from, to, run }: Change, ms: number): number {
  const start = typeof from === 'number' ? from : from.share
  return start + (to - start) * progressAt(run, ms)
}

function poseAt({ opacity, x, y, scale }: Appearance, ms: number): Keyframe {
  const transform = [
    x && `translateX(${distance(x, ms)})`,
    y && `translateY(${distance(y, ms)})`,
    scale && `scale(${valueAt(scale, ms)})`,
  ].filter(Boolean)
  return {
    ...(opacity && { opacity: valueAt(opacity, ms) }),
    ...(transform.length > 0 && { transform: transform.join(' ') }),
  }
}

function played(appearance: Appearance): Played {
  const changes: Change[] = Object.values(appearance)
  const length = Math.max(...changes.map((change) => lengthOf(change.run)))
  const frames = Array.from({ length: STEPS + 1 }, (_, step) => poseAt(appearance, (length * step) / STEPS))
  return { frames, duration: length }
}

/** The motions below are played by `Moving`. */
export const entering = played
export const exiting = played

/** How much of the way from the old place is left, step by step. */
function leftOver(run: Run) {
  const length = lengthOf(run)
  const left = Array.from({ length: STEPS + 1 }, (_, step) => 1 - progressAt(run, (length * step) / STEPS))
  return { duration: length, left }
}

export const rowLayout = leftOver({ duration: duration.base, easing: easing.list })
export const springLayout = (config: SpringPreset): RowLayout => leftOver(config)
export type RowLayout = typeof rowLayout
