import { recordOrNull } from '@/core/unknownValues'
import { bytesOf, CALL_ID_KEY, type RelayFrameMeta, type RelayScope } from './relayFormat'

/** So far below the newest number a frame no longer counts as a repeat: the stream has begun anew. */
const RESTART_GAP = 1000

interface Frame {
  header: Partial<RelayFrameMeta>
  senderId: number
  payload: Uint8Array
}

/** The frames that one event brought, in the order in which they play. */
interface VoiceBatch {
  peerId: number
  codec: 'opus' | 'pcm-i16'
  ts: number
  frames: Uint8Array[]
  /** How many of them had been lost. */
  recovered: number
}

interface SoundboardBatch {
  peerId: number
  frames: Uint8Array[]
  /** The first of a new sound. */
  fresh: boolean
  recovered: number
}

/** What another person's frame says of itself; null for one that is not meant for this call. */
class Intake {
  constructor(
    private readonly scope: RelayScope,
    private readonly callId: number,
    private readonly myUserId: number,
  ) {}

  read(meta: unknown, payload: unknown): Frame | null {
    const header = recordOrNull<Partial<RelayFrameMeta>>(meta)
    const bytes = bytesOf(payload)
    const senderId = header?.senderId
    if (!header || !bytes?.length || typeof senderId !== 'number' || !senderId) return null
    if (senderId === this.myUserId) return null
    const callId = header[CALL_ID_KEY[this.scope]]
    if (callId !== undefined && callId !== this.callId) return null
    return { header, senderId, payload: bytes }
  }
}

/** Finds the frames between the last one heard and this one among those that came with it once more. */
function lostFrames(header: Partial<RelayFrameMeta>, expected: number, redundant: unknown): Uint8Array[] {
  const { seq, red } = header
  const bytes = bytesOf(redundant)
  if (typeof seq !== 'number' || seq <= expected || !Array.isArray(red) || !bytes) return []
  const found: Uint8Array[] = []
  let at = 0
  red.forEach((length: unknown, index) => {
    // The lengths come from another person's device.
    if (!Number.isSafeInteger(length) || (length as number) <= 0) return
    const end = at + (length as number)
    const number = seq - red.length + index
    if (number >= expected && number < seq && end <= bytes.length) found.push(bytes.subarray(at, end))
    at = end
  })
  return found
}

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** Takes the voices of the others. */
export class RelayReceiver {
  private readonly intake: Intake
  private readonly lastSeq = new Map<number, number>()

  constructor(...place: ConstructorParameters<typeof Intake>) {
    this.intake = new Intake(...place)
  }

  accept(meta: unknown, payload: unknown, redundant?: unknown): VoiceBatch | null {
    const frame = this.intake.read(meta, payload)
    if (!frame) return null
    const { header, senderId: peerId } = frame
    if (header.codec !== 'opus')
      return { peerId, codec: 'pcm-i16', ts: 0, frames: [frame.payload], recovered: 0 }
    let lost: Uint8Array[] = []
    if (isNumber(header.seq)) {
      lost = lostFrames(header, (this.lastSeq.get(peerId) ?? header.seq - 1) + 1, redundant)
      // Also when it is a lower one: the other device has started anew.
      this.lastSeq.set(peerId, header.seq)
    }
    const ts = header.ts ?? 0
    return { peerId, codec: 'opus', ts, frames: [...lost, frame.payload], recovered: lost.length }
  }

  forgetPeer(userId: number): void {
    this.lastSeq.delete(userId)
  }
}

/** Takes the sounds that others play into the call. */
export class SoundboardReceiver {
  private readonly intake: Intake
  private readonly streams = new Map<number, { st: number; lastSeq: number | null }>()

  constructor(...place: ConstructorParameters<typeof Intake>) {
    this.intake = new Intake(...place)
  }

  accept(meta: unknown, payload: unknown, redundant?: unknown): SoundboardBatch | null {
    const frame = this.intake.read(meta, payload)
    if (frame?.header.codec !== 'opus') return null
    const { header, senderId: peerId } = frame
    const st = isNumber(header.st) ? header.st : 0
    const known = this.streams.get(peerId)
    const fresh = known?.st !== st
    const stream = fresh || !known ? { st, lastSeq: null } : known
    this.streams.set(peerId, stream)
    let lost: Uint8Array[] = []
    if (isNumber(header.seq)) {
      const { lastSeq } = stream
      if (lastSeq !== null && isRepeat(st, header.seq, lastSeq)) return null
      lost = lostFrames(header, lastSeq === null ? header.seq : lastSeq + 1, redundant)
      stream.lastSeq = header.seq
    }
    return { peerId, frames: [...lost, frame.payload], fresh, recovered: lost.length }
  }

  forgetPeer(userId: number): void {
    this.streams.delete(userId)
  }
}

function isRepeat(st: number, seq: number, lastSeq: number): boolean {
  return st === 0 ? seq === lastSeq : seq <= lastSeq && lastSeq - seq < RESTART_GAP
}
