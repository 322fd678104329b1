export interface CameraTier {
  fps: number
  /** In pixels. */
  maxW: number
  /** From 0 to 1. */
  quality: number
}

/** The best first. */
export const CAMERA_LADDER: readonly CameraTier[] = [
  { fps: 15, maxW: 640, quality: 0.75 },
  { fps: 12, maxW: 640, quality: 0.7 },
  { fps: 12, maxW: 480, quality: 0.65 },
  { fps: 10, maxW: 480, quality: 0.6 },
  { fps: 8, maxW: 360, quality: 0.55 },
  { fps: 5, maxW: 320, quality: 0.5 },
]
export const CAMERA_START = 2

const DECIDE_MS = 1000
const DOWN_MS = 2000
const UP_MS = 5000

export type LineVerdict = 'congested' | 'clean' | 'unclear'

/** Moves the camera's pictures between small and fine: soon down, slowly up. */
export class CameraLadder {
  notch = CAMERA_START
  private ticks = 0
  private congested = 0
  // Times of the last decision, of the last step down, and since when the line is clean; 0 for none.
  private lastAdapt = 0
  private lastDown = 0
  private cleanSince = 0

  get tier(): CameraTier {
    return CAMERA_LADDER[this.notch] as CameraTier
  }

  noteTick(): void {
    this.ticks += 1
  }

  noteCongestion(): void {
    this.congested += 1
  }

  /** `judge` hears how many of the ticks since the last decision found the line full, from 0 to 1. */
  adapt(now: number, judge: (ratio: number, ticks: number) => LineVerdict): void {
    if (now - this.lastAdapt < DECIDE_MS) return
    this.lastAdapt = now
    const { ticks, congested } = this
    this.ticks = 0
    this.congested = 0
    const verdict = judge(ticks ? congested / ticks : 0, ticks)
    if (verdict !== 'clean') {
      this.cleanSince = 0
      if (
        verdict === 'congested' &&
        now - this.lastDown >= DOWN_MS &&
        this.notch < CAMERA_LADDER.length - 1
      ) {
        this.notch += 1
        this.lastDown = now
      }
    } else if (!this.cleanSince) {
      this.cleanSince = now
    } else if (now - this.cleanSince >= UP_MS && this.notch > 0) {
      this.notch -= 1
      this.cleanSince = now
    }
  }
}
