import { StyleSheet } from 'react-native'
import { usePageKey } from '../views/usePageKey'
import CameraPreviewPage from './CameraPreviewPage'
import { useShownCamera } from './shownCamera'
import type { CameraPreviewProps } from './tavikVideoTypes'

/** The own camera while it runs, filling its parent. */
export function TavikCameraPreview({ fit = 'contain' }: CameraPreviewProps) {
  const facing = useShownCamera(({ shown }) => shown?.facing)
  const page = usePageKey()
  if (!facing) return null
  return (
    <CameraPreviewPage
      key={page.key}
      facing={facing}
      fit={fit}
      dom={{
        useExpoDOMWebView: false,
        mediaPlaybackRequiresUserAction: false,
        pointerEvents: 'none',
        scrollEnabled: false,
        containerStyle: StyleSheet.absoluteFill,
        onRenderProcessGone: page.renew,
      }}
    />
  )
}
