/** A finger that rested this long before it lifted throws nothing; browsers still tell its last speed. */
const STILL_MS = 60

/** The speed at which a finger let go; `movedAt`: when it last moved, by `performance.now()`. */
export function releaseSpeed(velocity: number, movedAt: number): number {
  'worklet'
  return performance.now() - movedAt < STILL_MS ? velocity : 0
}
