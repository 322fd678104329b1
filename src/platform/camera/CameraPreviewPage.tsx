'use dom'
import type { DOMProps } from 'expo/dom'
import { useEffect, useState } from 'react'
import { closeStream } from '../closeStream.web'
import { streamUrl } from '../streamUrls.web'
import { StreamView } from '../StreamView.web'
import type { CameraFacing } from '../tavikVideoTypes'
import { openCamera } from './camera.web'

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
