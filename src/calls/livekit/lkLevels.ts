import type { Participant } from 'livekit-client'
import type { EngineCallbacks } from '../engine/engineTypes'
import { uidOf } from './lkRules'

/** The room may tell of its speakers many times a second. */
const LEVELS_MS = 200

/** How loud everybody is in a LiveKit room. */
export class LkLevels {
  muted = false
  private own = { self: 0, isOpen: false }
  private speakers: Record<string, number> = {}
  private toldAt = 0

  constructor(
    private readonly myId: number,
    private readonly tell: EngineCallbacks['onLevels'],
  ) {}

  /** What the phone hears of the user. */
  takeOwn(self: unknown, isOpen: boolean): void {
    this.own = { self: Number(self) || 0, isOpen }
    this.report()
  }

  takeSpeakers(speakers: readonly Participant[]): void {
    this.speakers = Object.fromEntries(
      speakers.map(({ identity, audioLevel }) => [uidOf(identity) ?? 0, audioLevel || 0]),
    )
    if (Date.now() - this.toldAt >= LEVELS_MS) this.report()
  }

  forget(userId: number): void {
    delete this.speakers[userId]
  }

  /** Where the phone does not hear LiveKit's microphone, the room tells how loud the user is. */
  private report(): void {
    this.toldAt = Date.now()
    const { [this.myId]: inRoom = 0, 0: _nobody, ...others } = this.speakers
    const isOpen = !this.muted && (this.own.isOpen || inRoom > 0)
    this.tell?.(isOpen ? Math.max(this.own.self, inRoom) : 0, others, isOpen)
  }
}
