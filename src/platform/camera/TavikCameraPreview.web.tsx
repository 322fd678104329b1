import { StreamView } from '@/platform/views/StreamView.web'
import { useShownCamera } from './shownCamera'
import type { CameraPreviewProps } from './tavikVideoTypes'

/** The own camera while it runs, filling its parent. */
export function TavikCameraPreview({ fit = 'contain' }: CameraPreviewProps) {
  const shown = useShownCamera((state) => state.shown)
  return shown?.url ? <StreamView url={shown.url} mirror={shown.facing === 'front'} fit={fit} /> : null
}
