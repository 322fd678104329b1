import { requireOptionalNativeModule } from 'expo'
import type { TavikAudioModule } from './tavikAudioTypes'

/** null in a build without the module. */
export const TavikAudio: TavikAudioModule | null = requireOptionalNativeModule<TavikAudioModule>('TavikAudio')
