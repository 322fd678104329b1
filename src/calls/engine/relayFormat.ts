import type { AudioHeader, CallScope } from '@/core/protocol'
import { SOUND } from '@/platform/voice/soundProfile'

/** How voice travels over the service's own connection. */
export const RELAY = {
  ...SOUND,
  /** Frames sent once more with each one, and with the first one of a word. */
  redDistance: 2,
  redOnset: 3,
  // Above these a frame is dropped: late sound is worse than none.
  uplinkMaxBufferedBytes: 8192,
  uplinkMaxQueuedPackets: 3,
} as const

export const AUDIO_EVENT = { conv: 'call:audio', channel: 'channel:call:audio', meet: 'meet:audio' } as const
export const CALL_ID_KEY = { conv: 'conversationId', channel: 'channelId', meet: 'meetId' } as const
/** Behind the name of the audio event. */
export const SB_SUFFIX = '-sb'

export type RelayScope = CallScope | 'meet'

export type RelayFrameMeta = AudioHeader &
  Partial<Record<(typeof CALL_ID_KEY)[RelayScope], number>> & {
    /** Written by the service. */
    senderId?: number
    /** Soundboards only: a number per sound. */
    st?: number
  }

export const shouldDropUplink = (bufferedBytes: number, queuedPackets: number): boolean =>
  bufferedBytes > RELAY.uplinkMaxBufferedBytes || queuedPackets > RELAY.uplinkMaxQueuedPackets

/** null for anything but bytes. */
export function bytesOf(value: unknown): Uint8Array | null {
  if (value instanceof ArrayBuffer) return new Uint8Array(value)
  return ArrayBuffer.isView(value) ? new Uint8Array(value.buffer, value.byteOffset, value.byteLength) : null
}

export function joinBytes(parts: readonly Uint8Array[]): Uint8Array {
  const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    joined.set(part, at)
    at += part.length
  }
  return joined
}
