import { streamUrl } from '@/platform/calls/streamUrls.web'
import { Camera } from './camera.web'
import { onCamera, tellCamera } from './cameraEvents'
import { showCamera } from './shownCamera'
import type { TavikVideoModule } from './tavikVideoTypes'

function openModule(): TavikVideoModule {
  const camera = new Camera(tellCamera, (stream, facing) =>
    showCamera(stream && { facing, url: streamUrl(stream) }),
  )
  return {
    addListener: onCamera,
    start: (facing) => camera.start(facing),
    stop: () => camera.stop(),
    setFacing: (facing) => camera.setFacing(facing),
    requestFrame: (...request) => void camera.requestFrame(...request),
  }
}

export const TavikVideo: TavikVideoModule | null =
  typeof OffscreenCanvas === 'undefined' ? null : openModule()
