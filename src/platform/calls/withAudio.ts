import { TavikAudio } from './tavikAudio'
import type { TavikAudioModule } from './tavikAudioTypes'

/** null when the build lacks the module or the operation, and when it fails: the app goes on without it. */
export function withAudio<Answer>(run: (audio: TavikAudioModule) => Answer): Answer | null {
  try {
    return TavikAudio && (run(TavikAudio) ?? null)
  } catch {
    return null
  }
}
