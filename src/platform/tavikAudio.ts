import { requireOptionalNativeModule } from 'expo'
import type { TavikAudioModule } from './types'

/** null in a build without the module. */
export const TavikAudio: TavikAudioModule | null = requireOptionalNativeModule<TavikAudioModule>('TavikAudio')
