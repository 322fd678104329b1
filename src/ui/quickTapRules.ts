/** From the first of two quick taps to the second. */
export const PAIR_MS = 500
/** How far they may lie from one another. The lowest rows lie 36 apart, and a tap on each counts. */
const REACH = 24

interface Touch {
  pageX: number
  pageY: number
  /** By a clock of its own: never held against the app's. */
  timestamp: number
}

/**
 * A busy phone hands over touches late, and several at once. One that was made before the screen showed what the last
 * one did there was meant for what stood there before. `now` is the app's time.
 */
export function makeTapFilter() {
  /** The last touch that pressed something. */
  let last: (Touch & { heardAt: number; drawnAt: number }) | null = null
  return {
    /** Notes each touch that is not. */
    isEarly({ pageX, pageY, timestamp }: Touch, now: number): boolean {
      if (last && timestamp - last.timestamp < last.drawnAt - last.heardAt) {
        if (Math.hypot(pageX - last.pageX, pageY - last.pageY) < REACH) return true
      }
      last = { pageX, pageY, timestamp, heardAt: now, drawnAt: 0 }
      return false
    },
    /** For touches that did nothing, or that may follow each other quickly. */
    forget(): void {
      last = null
    },
    /** `afterDrawing` hears the time at which the screen shows what the touch did. */
    end(afterDrawing: (tell: (now: number) => void) => void): void {
      const touch = last
      if (!touch || touch.drawnAt > 0) return
      touch.drawnAt = Infinity
      afterDrawing((now) => (touch.drawnAt = now))
    },
  }
}
