import { clockClearTimeout, clockSetTimeout, type ClockTimer } from './clockTimers'
import type { VoiceEngine } from './engineTypes'

/** The others move at their own pace: 3 s for the service's answer, 6 s to enter a room, and some to be heard. */
const LEAVE_MS = 10_000
/** A voice that has sounded so long has settled. A moment of both engines is better than one of neither. */
const SETTLE_MS = 250

/** Keeps the engine that a call has moved away from until everybody is heard by the next one. */
export class HandOver {
  private leaving: VoiceEngine | null = null
  private timer: ClockTimer | null = null

  constructor(
    /** The engine that holds the call now. */
    private readonly next: () => VoiceEngine | null,
    private readonly onEnd: () => void,
  ) {}

  /** null once everybody has moved. */
  get engine(): VoiceEngine | null {
    return this.leaving
  }

  begin(engine: VoiceEngine): void {
    engine.retire()
    this.leaving = engine
    this.timer = clockSetTimeout(() => this.end(), LEAVE_MS)
    void this.yieldVoices(engine)
  }

  end(): void {
    clockClearTimeout(this.timer)
    const { leaving } = this
    if (!leaving) return
    this.leaving = null
    void leaving.stop({ keepSession: true })
    this.onEnd()
  }

  /** Each voice goes over by itself, once it is heard by the next engine. */
  private async yieldVoices(from: VoiceEngine): Promise<void> {
    let before: number[] = []
    while (this.leaving === from) {
      const heard = (await this.next()?.heard()) ?? []
      if (this.leaving !== from) return
      for (const userId of heard) if (before.includes(userId)) from.yieldPeer(userId)
      before = heard
      await new Promise((resolve) => clockSetTimeout(() => resolve(null), SETTLE_MS))
    }
  }
}
