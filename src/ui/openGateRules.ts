/** The least time between two screens that one gate lets open. */
export const OPEN_GAP_MS = 700
/** The longest time that a slow task keeps its gate shut. */
export const OPEN_HOLD_MAX_MS = 8000

export interface OpenGates {
  /** A refused try does not lengthen the wait. */
  mayOpen: (now: number) => boolean
  /** Runs the task if a screen may open now, and lets nothing else open meanwhile. */
  run: (now: number, task: () => Promise<void>) => Promise<void>
}

/** Lets the second of two quick taps open nothing. Times come from a clock that never goes back. */
export function makeOpenGate(gapMs = OPEN_GAP_MS): (now: number) => boolean {
  let openedAt = -Infinity
  return (now) => {
    if (now >= openedAt && now - openedAt < gapMs) return false
    openedAt = now
    return true
  }
}

export function makeOpenGates(gapMs = OPEN_GAP_MS, holdMaxMs = OPEN_HOLD_MAX_MS): OpenGates {
  const gate = makeOpenGate(gapMs)
  let heldUntil = -Infinity
  let started = 0

  const isHeld = (now: number) => now >= heldUntil - holdMaxMs && now < heldUntil
  const mayOpen = (now: number) => !isHeld(now) && gate(now)

  const run: OpenGates['run'] = async (now, task) => {
    if (!mayOpen(now)) return
    const number = ++started
    heldUntil = now + holdMaxMs
    try {
      await task()
    } finally {
      // A task that outlived its hold must not end that of the next one.
      if (number === started) heldUntil = -Infinity
    }
  }
  return { mayOpen, run }
}
