'use dom'
import type { DOMProps } from 'expo/dom'
import { useEffect, useState } from 'react'
import { closeStream } from '@/platform/calls/closeStream.web'
import { streamUrl } from '@/platform/calls/streamUrls.web'
import { StreamView } from '@/platform/views/StreamView.web'
import { openCamera } from './camera.web'
import type { CameraFacing } from './tavikVideoTypes'

interface CameraPreviewPageProps {
  facing: CameraFacing
  fit: 'cover' | 'contain'
  dom?: DOMProps
}

/** What the camera sees, the front one as in a mirror. */
export default function CameraPreviewPage({ facing, fit }: CameraPreviewPageProps) {
  const [stream, setStream] = useState<MediaStream | null>(null)
  useEffect(() => {
    const opening = openCamera(facing)
    opening.then(setStream, () => {})
    return () => {
      setStream(null)
      opening.then(closeStream, () => {})
    }
  }, [facing])
  return stream && <StreamView url={streamUrl(stream)} mirror={facing === 'front'} fit={fit} />
}
