import { requireOptionalNativeModule } from 'expo'
import type { TavikGalleryModule } from './types'

/** null in a build without the module. */
export const TavikGallery: TavikGalleryModule | null =
  requireOptionalNativeModule<TavikGalleryModule>('TavikGallery')
