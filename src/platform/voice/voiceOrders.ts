import type { CallVoice } from './callVoice.web'

/** What the app asks of the voice page. Bytes travel as Base64: nothing else among the arguments is a text. */
export interface VoiceOrder {
  name: Exclude<keyof CallVoice, symbol>
  args: unknown[]
  /** Set when an answer is awaited. */
  id?: number
}

export type VoiceReport =
  { ready: true } | { done: number; error?: string } | { event: string; payload: object }
