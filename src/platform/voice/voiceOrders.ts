import type { Camera } from '../camera/camera.web'
import type { CallVoice } from './callVoice.web'

/** What the app asks of the page. To the voice bytes travel as Base64: nothing else among its arguments is a text. */
export interface VoiceOrder {
  name: Exclude<keyof CallVoice | keyof Camera, symbol>
  args: unknown[]
  /** Meant for the camera, not the voice. */
  camera?: true
  /** Set when an answer is awaited. */
  id?: number
}

export type VoiceReport =
  | { ready: true }
  | { done: number; error?: string }
  // From the camera, or from the voice.
  | { event: string; payload: object; camera?: true }
