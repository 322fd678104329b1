/** A finger that rested this long before it lifted throws nothing; browsers still tell its last speed. */
const STILL_MS = 60
/** A finger may shake by this much as it lifts, in px. */
const SHAKE = 3

interface Speed {
  velocityX: number
  velocityY: number
}

/** The last step that a finger made, and when. */
export interface LastStep {
  at: number
  x: number
  y: number
}
export const NO_STEP: LastStep = { at: 0, x: 0, y: 0 }

export function stepOf({ changeX, changeY }: { changeX: number; changeY: number }): LastStep {
  'worklet'
  return { at: performance.now(), x: changeX, y: changeY }
}

/**
 * Browsers guess the speed by a curve through the last steps. Where a quick finger stops short, that curve bends
 * back, and what was thrown away would return.
 */
function isAstray(velocity: number, step: number): boolean {
  'worklet'
  return velocity * step < 0 && Math.abs(step) > SHAKE
}

/** The speed at which a finger let go. */
export function releaseSpeed({ velocityX, velocityY }: Speed, last: LastStep): { x: number; y: number } {
  'worklet'
  if (performance.now() - last.at >= STILL_MS) return { x: 0, y: 0 }
  return {
    x: isAstray(velocityX, last.x) ? 0 : velocityX,
    y: isAstray(velocityY, last.y) ? 0 : velocityY,
  }
}
