import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { containFraction, type VideoFit } from '@/calls/video/fitRules'
import { LK_MARK, useVideoFrames } from '@/calls/video/videoFrames'
import { TavikCameraPreview } from '@/platform/camera/TavikCameraPreview'
import { Picture } from '@/platform/views/Picture'
import { canShowStreams, StreamView } from '@/platform/views/StreamView'

interface SelfCameraViewProps {
  fit?: VideoFit
  /** Among pictures that lie over each other. */
  zOrder?: number
}

/** The own camera, filling its parent. */
export function SelfCameraView({ fit = 'contain', zOrder }: SelfCameraViewProps) {
  const stream = useVideoFrames(({ selfStream }) => selfStream)
  if (!stream || !canShowStreams()) return <TavikCameraPreview fit={fit} />
  return <StreamView url={stream.url} mirror={stream.mirror} fit={fit} zOrder={zOrder} />
}

interface VideoFrameProps {
  /** A LiveKit stream, or one JPEG after the other. */
  uri: string
  fit?: VideoFit
  zOrder?: number
  /** Of the picture, and of the box; 0 while unknown. */
  aspect?: number
  boxAspect?: number
  onSize?: (width: number, height: number) => void
}

/** Somebody else's video, filling its parent. */
export function VideoFrame({ uri, fit = 'cover', ...rest }: VideoFrameProps) {
  if (uri.startsWith(LK_MARK)) return <LkPicture url={uri.slice(LK_MARK.length)} fit={fit} {...rest} />
  return <JpegFrames uri={uri} fit={fit} />
}

interface LkPictureProps extends Omit<VideoFrameProps, 'uri' | 'fit'> {
  url: string
  fit: VideoFit
}

/** Phones leave black bars beside a contained picture; in a box of its own shape it needs none. */
function LkPicture({ url, fit, zOrder, aspect = 0, boxAspect = 0, onSize }: LkPictureProps) {
  const share = fit === 'contain' ? containFraction(aspect, boxAspect) : null
  const box = share && ({ width: `${share.w * 100}%`, height: `${share.h * 100}%` } as const)
  return (
    <View style={styles.centred} pointerEvents="none">
      <View style={box ?? styles.fill}>
        <StreamView url={url} fit={share ? 'cover' : fit} zOrder={zOrder} onSize={onSize} />
      </View>
    </View>
  )
}

/** Two pictures take turns, so that a new one shows only once it has loaded. */
function JpegFrames({ uri, fit }: { uri: string; fit: VideoFit }) {
  const [slots, setSlots] = useState([uri, ''])
  const [shown, setShown] = useState(0)
  const loaded = useRef(['', ''])

  useEffect(() => {
    const timer = setTimeout(() => {
      const hidden = 1 - shown
      if (slots[shown] === uri) return
      if (slots[hidden] !== uri) setSlots(slots.map((slot, place) => (place === shown ? slot : uri)))
      // A shared screen that goes back to what it showed before: the picture is there, and loads no second time.
      else if (loaded.current[hidden] === uri) setShown(hidden)
    })
    return () => clearTimeout(timer)
  }, [uri, shown, slots])

  const show = (place: number) => {
    loaded.current[place] = slots[place] ?? ''
    setShown(place)
  }
  return slots.map(
    (slot, place) =>
      slot !== '' && (
        <View key={place} style={[StyleSheet.absoluteFill, { opacity: Number(place === shown) }]}>
          <Picture uri={slot} fit={fit} passing onLoad={() => show(place)} />
        </View>
      ),
  )
}

const styles = StyleSheet.create({
  centred: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  fill: { width: '100%', height: '100%' },
})
