import { useLayoutEffect, useRef } from 'react'
import { streamAt } from '@/platform/calls/streamUrls.web'
import type { StreamViewProps } from './streamTypes'

export const canShowStreams = (): boolean => true

/** Live video that fills its parent. Its sound is played elsewhere. */
export function StreamView({ url, fit, mirror = false, onSize }: StreamViewProps) {
  const video = useRef<HTMLVideoElement>(null)
  useLayoutEffect(() => {
    if (video.current) video.current.srcObject = streamAt(url)
  }, [url])
  return (
    <video
      ref={video}
      autoPlay
      muted
      playsInline
      onResize={({ currentTarget: { videoWidth, videoHeight } }) => onSize?.(videoWidth, videoHeight)}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: fit,
        transform: mirror ? 'scaleX(-1)' : undefined,
        pointerEvents: 'none',
      }}
    />
  )
}
