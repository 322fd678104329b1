/** In seconds. */
const FRAME = 0.02
const LEAST_DELAY = 0.04
const MOST_DELAY = 0.2
/** What waits longer than the wanted delay and this is skipped, so that a talk does not fall behind. */
const SLACK = 0.08
/** After so many frames in time the delay may shrink by one. */
const CALM_FRAMES = 250

/**
 * Decides when each frame of one voice plays. Frames come unevenly; a small delay evens them out. It grows
 * with every gap that was heard and shrinks again while the line is calm.
 */
export class PlayoutClock {
  private delay = LEAST_DELAY
  /** When the voice has played what it has; long ago for one that was silent. */
  private next = -Infinity
  private calm = 0

  /** Gives the time at which the frame begins; null for one that is skipped. */
  place(now: number, length = FRAME): number | null {
    if (this.next < now) {
      // A pause between words ends here too: only a gap within a word tells of a bad line.
      if (now - this.next < MOST_DELAY) this.delay = Math.min(MOST_DELAY, this.delay + FRAME)
      this.calm = 0
      this.next = now + this.delay
    } else if (this.next - now > this.delay + SLACK) {
      return null
    }
    this.calm += 1
    if (this.calm >= CALM_FRAMES) {
      this.delay = Math.max(LEAST_DELAY, this.delay - FRAME)
      this.calm = 0
    }
    const at = this.next
    this.next += length
    return at
  }
}
