import type { CallScope, ServerToClientEvents, VoiceTokenAnswer } from '@/core/protocol'
import type { AppSocket } from '@/core/service/socket'
import { numberOf, recordOrNull } from '@/core/unknownValues'
import { clockClearTimeout, clockSetTimeout, type ClockTimer } from './clockTimers'

const ANSWER_MS = 3000
/** The service may not know yet; it is asked once more. */
const RETRY_MS = 1000

/** The right to enter one LiveKit room. */
export type LkAnswer = Extract<VoiceTokenAnswer, { kind: 'lk' }>

export interface ChoicePlace {
  socket: AppSocket
  scope: CallScope
  id: number
  seat: string
}

function lkAnswer(answer: unknown): LkAnswer | null {
  const fields = recordOrNull(answer)
  const { kind, token, path, node, g } = fields ?? {}
  if (kind !== 'lk' || typeof token !== 'string' || typeof path !== 'string' || typeof node !== 'string')
    return null
  return { kind, token, path, node, g: numberOf(g) }
}

function isUndecided(answer: unknown): boolean {
  const fields = recordOrNull(answer)
  return fields?.pending === true || fields?.error === 'not-in-call'
}

/** Which engine the service wants for a call: it tells at the start, and whenever it has changed its mind. */
export class NodeChoice {
  /** The service numbers its choices; an older one that comes late counts no more. */
  private maxG = 0
  private lastAsk = 0
  private retry: ClockTimer | null = null

  constructor(
    private readonly place: ChoicePlace,
    /** null stands for the relay. */
    private readonly onChoice: (answer: LkAnswer | null) => void,
  ) {
    place.socket.on('voice:node', this.takeNode)
  }

  /** For the start of the call. */
  async first(): Promise<LkAnswer | null> {
    const answer = await this.ask()
    if (isUndecided(answer)) this.askLater()
    return lkAnswer(answer)
  }

  /** `mayStay`: without an answer in time nothing changes. */
  async askAgain(mayStay = false, mayRetry = true): Promise<void> {
    this.stopRetry()
    const answer = await this.ask()
    if (answer === undefined || (answer === null && mayStay)) return
    if (isUndecided(answer) && mayRetry) this.askLater()
    else this.onChoice(lkAnswer(answer))
  }

  stop(): void {
    this.lastAsk += 1
    this.stopRetry()
    this.place.socket.off('voice:node', this.takeNode)
  }

  private readonly takeNode: ServerToClientEvents['voice:node'] = (event) => {
    const { scope, id } = this.place
    const g = numberOf(recordOrNull(event)?.g)
    if (event?.scope !== scope || String(event.id) !== String(id) || g <= this.maxG) return
    this.maxG = g
    if (event.kind === 'lk') {
      void this.askAgain()
      return
    }
    // Also while an answer is awaited: it would lead away from the others.
    this.lastAsk += 1
    this.stopRetry()
    this.onChoice(null)
  }

  /** null without an answer in time; undefined when something newer has overtaken it. */
  private async ask(): Promise<unknown> {
    this.lastAsk += 1
    const ask = this.lastAsk
    const { socket, scope, id, seat } = this.place
    const answer = await new Promise<unknown>((resolve) => {
      const timer = clockSetTimeout(() => resolve(null), ANSWER_MS)
      socket.emit('voice:token', { scope, id, sb: 1, seat, lk: 1 }, (given) => {
        clockClearTimeout(timer)
        resolve(given ?? null)
      })
    })
    if (ask !== this.lastAsk) return undefined
    this.maxG = Math.max(this.maxG, numberOf(recordOrNull(answer)?.g))
    return answer
  }

  private askLater(): void {
    this.stopRetry()
    this.retry = clockSetTimeout(() => void this.askAgain(false, false), RETRY_MS)
  }

  private stopRetry(): void {
    clockClearTimeout(this.retry)
    this.retry = null
  }
}
