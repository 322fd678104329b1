/**
 * What a test asks to go wrong with one route ("GET /chats/:id/messages"), one acknowledgement or one
 * event to the app ("message:send", "message:sent").
 */
export interface Fault {
  on: string
  /** hold: until released; answer: with this status and body, nothing else happens; drop: no answer. */
  what: 'hold' | 'answer' | 'drop' | 'repeat' | 'delay'
  /** delay: each comes up to so many ms later, so that some overtake others. */
  ms?: number
  /** From 0 to 1: strikes by chance, so often. */
  share?: number
  status?: number
  body?: unknown
  /** How often it strikes; without it until lifted. */
  times?: number
}

export class Faults {
  private faults: Fault[] = []
  private held: { on: string; deliver: () => void }[] = []

  add(fault: Fault): void {
    this.faults.push({ ...fault })
  }

  /** The ready-made answer for this name, when there is one. */
  answerFor(on: string): Fault | null {
    return this.take(on, (fault) => fault.what === 'answer')
  }

  /** Hands an answer or event over, as far as the faults let it. */
  pass(on: string, deliver: () => void): void {
    const fault = this.take(on, (candidate) => candidate.what !== 'answer')
    if (fault?.what === 'drop') return
    if (fault?.what === 'delay') {
      setTimeout(deliver, Math.random() * (fault.ms ?? 0))
      return
    }
    if (fault?.what === 'hold') {
      this.held.push({ on, deliver })
      return
    }
    deliver()
    if (fault?.what === 'repeat') deliver()
  }

  /** Lets the held answers go, in their order. */
  release(on?: string): void {
    const released = this.held.filter((item) => on === undefined || item.on === on)
    this.held = this.held.filter((item) => !released.includes(item))
    for (const item of released) item.deliver()
  }

  lift(on?: string): void {
    this.faults = this.faults.filter((fault) => on !== undefined && fault.on !== on)
    this.release(on)
  }

  private take(on: string, fits: (fault: Fault) => boolean): Fault | null {
    const fault = this.faults.find(
      (candidate) => candidate.on === on && fits(candidate) && Math.random() < (candidate.share ?? 1),
    )
    if (!fault) return null
    if (fault.times !== undefined) {
      fault.times -= 1
      if (fault.times <= 0) this.faults = this.faults.filter((candidate) => candidate !== fault)
    }
    return fault
  }
}
