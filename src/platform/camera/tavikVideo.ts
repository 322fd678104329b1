import { requireOptionalNativeModule } from 'expo'
import { pageCamera } from './pageCamera'
import type { TavikVideoModule } from './tavikVideoTypes'

export const TavikVideo: TavikVideoModule | null =
  requireOptionalNativeModule<TavikVideoModule>('TavikVideo') ?? pageCamera
