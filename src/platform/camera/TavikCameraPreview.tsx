import { useState } from 'react'
import { StyleSheet } from 'react-native'
import CameraPreviewPage from './CameraPreviewPage'
import { useShownCamera } from './shownCamera'
import type { CameraPreviewProps } from './tavikVideoTypes'

/** The own camera while it runs, filling its parent. */
export function TavikCameraPreview({ fit = 'contain' }: CameraPreviewProps) {
  const facing = useShownCamera(({ shown }) => shown?.facing)
  const [losses, setLosses] = useState(0)
  if (!facing) return null
  return (
    <CameraPreviewPage
      // Android lets no page be loaded where one has died.
      key={losses}
      facing={facing}
      fit={fit}
      dom={{
        useExpoDOMWebView: false,
        mediaPlaybackRequiresUserAction: false,
        pointerEvents: 'none',
        scrollEnabled: false,
        containerStyle: StyleSheet.absoluteFill,
        onRenderProcessGone: () => setLosses((before) => before + 1),
      }}
    />
  )
}
