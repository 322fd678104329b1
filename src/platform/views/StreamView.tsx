import type * as WebRtc from '@livekit/react-native-webrtc'
import { type ComponentType } from 'react'
import { StyleSheet } from 'react-native'
import type { StreamViewProps } from './streamTypes'

type View = typeof WebRtc.RTCView

let view: View | null | undefined

/** Loaded with the first picture; a build may lack it. */
function rtcView(): View | null {
  if (view !== undefined) return view
  try {
    view = (require('@livekit/react-native-webrtc') as typeof WebRtc).RTCView ?? null
  } catch {
    view = null
  }
  return view
}

export const canShowStreams = (): boolean => rtcView() !== null

/** Live video that fills its parent. */
export function StreamView({ url, fit, mirror = false, zOrder = 0, onSize }: StreamViewProps) {
  const Rtc = rtcView() as ComponentType<WebRtc.RTCVideoViewProps> | null
  if (!Rtc) return null
  return (
    <Rtc
      streamURL={url}
      objectFit={fit}
      mirror={mirror}
      zOrder={zOrder}
      onDimensionsChange={({ nativeEvent: { width, height } }) => onSize?.(width, height)}
      style={StyleSheet.absoluteFill}
      pointerEvents="none"
    />
  )
}
