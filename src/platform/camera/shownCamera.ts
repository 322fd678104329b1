import { create } from 'zustand'
import type { CameraFacing } from './tavikVideoTypes'

interface ShownCamera {
  facing: CameraFacing
  /** Where the camera runs in the app's own page: its stream's name. */
  url?: string
}

/** What the previews of the own camera show; null while it is off. */
export const useShownCamera = create<{ shown: ShownCamera | null }>(() => ({ shown: null }))

export const showCamera = (shown: ShownCamera | null) => useShownCamera.setState({ shown })
