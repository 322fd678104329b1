// In seconds.
const FRAME = 0.02
const LEAST_DELAY = 0.05
const MOST_DELAY = 0.25
/** What waits so much longer than it should is skipped: a silent frame soon, a spoken one late. */
const QUIET_SLACK = 0.02
const SPOKEN_SLACK = 0.5
/** While a call begins the device itself is late, and what it held up nobody has missed. */
const START = 2
const START_SLACK = 0.1
/** For each time this much that waits too long, a voice plays one step faster. */
const HURRY_SLACK = 0.02
/** So little that hardly anybody hears it; the frame still has a whole number of samples. */
const HURRY_STEP = 0.025
const HURRY_STEPS = 3
// In frames. So long behind a gap it shows whether the line was late.
const SETTLING = 50
/** So long the delay is watched before what nothing needed of it goes. */
const WATCHED = 250

interface Playout {
  /** When the frame begins. */
  at: number
  /** How much faster than it was said it plays. */
  rate: number
}

/**
 * Decides when each frame of one voice plays. Frames come unevenly, and behind a lost packet many at once; a
 * small delay evens them out. It grows when the line was late, and what a burst put off is caught up: at once
 * where nobody speaks, else little by little.
 */
export class PlayoutClock {
  private delay = LEAST_DELAY
  /** When the voice has played what it has; long ago for one that was silent. */
  private next = -Infinity
  private sinceGap = 0
  private watched = 0
  /** The least that waited when a frame came: so much of the delay was not needed. */
  private reserve = Infinity

  /** null for a frame that is skipped. `now` counts from the start of the call's sound. */
  place(now: number, isQuiet: boolean, length = FRAME): Playout | null {
    const ahead = this.next - now
    const spokenSlack = now < START ? START_SLACK : SPOKEN_SLACK
    if (ahead < 0) {
      // The silence before a word would only put the word off.
      if (isQuiet) return null
      this.next = now + this.delay
      this.sinceGap = 0
    } else if (ahead > this.delay + (isQuiet ? QUIET_SLACK : spokenSlack)) {
      return null
    }
    this.sinceGap += 1
    this.fitDelay(ahead)
    const steps = Math.min(HURRY_STEPS, Math.floor(Math.max(0, ahead - this.delay) / HURRY_SLACK))
    const played = length * (1 - steps * HURRY_STEP)
    const at = this.next
    this.next += played
    return { at, rate: length / played }
  }

  private fitDelay(ahead: number): void {
    // A pause between words leaves a gap too, but behind a late frame the others come at once.
    const needed = this.sinceGap < SETTLING ? Math.min(MOST_DELAY, ahead / 2) : 0
    if (needed > this.delay) {
      this.delay = needed
      this.watchAnew()
      return
    }
    if (ahead >= 0) this.reserve = Math.min(this.reserve, ahead)
    this.watched += 1
    if (this.watched < WATCHED) return
    this.delay = Math.max(LEAST_DELAY, this.delay - 0.75 * Math.min(this.reserve, this.delay))
    this.watchAnew()
  }

  private watchAnew(): void {
    this.watched = 0
    this.reserve = Infinity
  }
}
