import { clamp } from '@/ui/motion/motionRules'

/** How often the player tells its position. */
export const PLAYER_TICK_MS = 250
/** How long a bar stays where the user sought to, until the player has caught up. */
export const SEEK_HOLD = { minMs: 400, maxMs: 1000 } as const

const MOVE_MS = 160
const TICKS_IN_STRIDE = 3
const SLOWEST = 0.25
const TOLERANCE = 0.02

interface GlidePlan {
  /** 0 jumps. */
  ms: number
  linear: boolean
}

/** The share of the track that one second of playing covers. */
const shareASecond = (duration: number, rate: number) => Math.max(SLOWEST, rate) / duration

const areKnown = (duration: number, ...shares: number[]) => duration > 0 && shares.every(Number.isFinite)

/** How a progress bar moves from one report of the player to the next, by shares of the track. */
export function glideFor(from: number, to: number, playing: boolean, duration: number, rate = 1): GlidePlan {
  const way = to - from
  if (!areKnown(duration, from, to) || Math.abs(way) < 1e-6) return { ms: 0, linear: true }
  const tick = (PLAYER_TICK_MS / 1000) * shareASecond(duration, rate)
  const isInStride = playing && way > 0 && way <= TICKS_IN_STRIDE * tick
  return isInStride ? { ms: PLAYER_TICK_MS, linear: true } : { ms: MOVE_MS, linear: false }
}

/** How much longer a bar stays at the place sought, in ms; 0 lets it follow the player again. */
export function seekHoldLeft(
  target: number,
  current: number,
  elapsedMs: number,
  playing: boolean,
  duration: number,
  rate = 1,
): number {
  if (elapsedMs >= SEEK_HOLD.maxMs) return 0
  if (elapsedMs < SEEK_HOLD.minMs) return SEEK_HOLD.minMs - elapsedMs
  if (!areKnown(duration, target, current)) return 0
  const second = shareASecond(duration, rate)
  const expected = Math.min(1, playing ? target + (elapsedMs / 1000) * second : target)
  const hasCaughtUp = Math.abs(current - expected) <= Math.max(TOLERANCE, second / 2)
  return hasCaughtUp ? 0 : SEEK_HOLD.maxMs - elapsedMs
}

export const playedShare = (position: number, duration: number): number =>
  duration > 0 ? clamp(position / duration, 0, 1) : 0
