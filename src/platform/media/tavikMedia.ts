import { requireOptionalNativeModule } from 'expo'
import type { TavikMediaModule } from '@/platform/types'

/** null in a build without the module: the player's own controls take over. */
export const TavikMedia: TavikMediaModule | null = requireOptionalNativeModule<TavikMediaModule>('TavikMedia')
