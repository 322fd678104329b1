import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { scheduleOnUI } from 'react-native-worklets'
import { useCall } from '@/calls/callStore'
import type { MediaItem } from '@/media/openMediaFrom'
import { usePlayer } from '@/media/playerStore'
import { Picture } from '@/platform/views/Picture'
import { VideoPlayer } from '@/platform/views/VideoPlayer'
import type { OverlayControl } from '@/ui/layers/overlay'
import type { Size } from '@/ui/size'
import { washes } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { useMeasured } from '@/ui/useMeasured'
import {
  fitContain,
  type MediaRect,
  type MediaSource,
  type Offset,
  rectOnScreen,
  toLocal,
} from './mediaGeometry'
import { ViewerBar } from './ViewerBar'
import { keepInside, viewerGestures } from './viewerGestures'
import {
  aim,
  flyAway,
  flyOpen,
  type LayerSize,
  SHARPNESS,
  showBar,
  useViewerStyles,
  useViewerValues,
} from './viewerMotion'

/** A picture that has not come by then opens without its own shape. */
const LONGEST_WAIT_MS = 400

interface ViewerBox extends LayerSize {
  /** Where the layer begins in the window. */
  origin: Offset
}

function fitOf({ type, from }: MediaItem, natural: Size | null, box: ViewerBox | null): MediaRect | null {
  if (!box) return null
  const { w, h } = box
  if (type !== 'image') return { x: 0, y: 0, width: w, height: h }
  const { width, height } = natural ?? from ?? { width: 1, height: 1 }
  return fitContain(width, height, w, h)
}

/** The thumbnail in the layer, when enough of it shows. */
function landingOf(
  thumbnail: MediaSource | null | undefined,
  { origin, w, h }: ViewerBox,
): MediaSource | null {
  if (!thumbnail) return null
  const local = toLocal(thumbnail, origin)
  return rectOnScreen(local, w, h) ? { ...local, radius: thumbnail.radius } : null
}

function useLayerBox() {
  const [size, setSize] = useState<Size | null>(null)
  const [origin, setOrigin] = useState<Offset>({ x: 0, y: 0 })
  const measured = useMeasured(setSize)
  const view = useRef<View>(null)
  useLayoutEffect(() => {
    if (!size) return
    view.current?.measureInWindow((x = 0, y = 0) =>
      setOrigin((old) => (old.x === x && old.y === y ? old : { x, y })),
    )
  }, [size])
  const box = useMemo<ViewerBox | null>(
    () => size && { w: size.width, h: size.height, origin },
    [size, origin],
  )
  return { view, measured, box }
}

export function ViewerLayer({ item, control }: { item: MediaItem; control: OverlayControl }) {
  const { closing, close, remove } = control
  const isPicture = item.type === 'image'
  const values = useViewerValues()
  const styles = useViewerStyles(values)
  const { view, measured, box } = useLayerBox()
  const [natural, setNatural] = useState<Size | null>(null)
  /** A phone reads the picture anew for each size it is shown in, and its own size then differs by a pixel. */
  const tellNatural = (size: Size) => setNatural((first) => first ?? size)
  const [waited, setWaited] = useState(false)
  const [started, setStarted] = useState(false)
  const [barShown, setBarShown] = useState(true)
  const fit = useMemo(() => fitOf(item, natural, box), [item, natural, box])
  const isReady = waited || !isPicture || natural !== null

  useEffect(() => {
    const timer = setTimeout(() => setWaited(true), LONGEST_WAIT_MS)
    return () => clearTimeout(timer)
  }, [])

  useLayoutEffect(() => {
    if (!box || !fit) return
    values.layer.set({ w: box.w, h: box.h })
    values.fit.set(fit)
    if (!started) aim(values, landingOf(item.from, box), fit)
    else if (!closing) scheduleOnUI(keepInside, values)
  }, [values, box, fit, item, started, closing])

  const canStart = box !== null && isReady && !closing && !started
  useLayoutEffect(() => {
    if (!canStart) return
    setStarted(true)
    flyOpen(values)
  }, [canStart, values])

  const { hide } = item
  useLayoutEffect(() => {
    if (!started || !hide) return
    hide(true)
    return () => hide(false)
  }, [started, hide])

  const leave = useLatest(async (isHere: () => boolean) => {
    if (!started) return remove()
    const thumbnail = item.measure ? await item.measure().catch(() => item.from) : item.from
    if (!isHere()) return
    if (box && fit) flyAway(values, landingOf(thumbnail, box), fit, box, remove)
    else remove()
  })
  useEffect(() => {
    if (!closing) return
    let isHere = true
    void leave(() => isHere)
    return () => {
      isHere = false
    }
  }, [closing, leave])

  const toggleBar = useLatest(() => {
    setBarShown(!barShown)
    showBar(values, !barShown)
  })
  const enabled = started && !closing
  const gesture = useMemo(
    () => viewerGestures({ values, enabled, isPicture, onDismiss: close, onTap: toggleBar }),
    [values, enabled, isPicture, close, toggleBar],
  )

  return (
    <View {...measured} style={look.layer} accessibilityViewIsModal aria-modal>
      <Animated.View
        ref={view}
        style={[StyleSheet.absoluteFill, look.backdrop, styles.backdrop]}
        pointerEvents="none"
      />
      <GestureDetector gesture={gesture}>
        <View style={StyleSheet.absoluteFill} collapsable={false}>
          {fit && (
            <Animated.View
              testID="viewed-picture"
              style={[
                look.clip,
                { left: fit.x, top: fit.y, width: fit.width, height: fit.height },
                styles.clip,
              ]}
              pointerEvents={isPicture ? 'none' : 'box-none'}
            >
              <Animated.View style={[StyleSheet.absoluteFill, styles.content]}>
                {isPicture ? (
                  <View style={look.picture}>
                    <Picture uri={item.uri} onLoad={tellNatural} onError={() => setWaited(true)} />
                  </View>
                ) : (
                  <VideoBody uri={item.uri} />
                )}
              </Animated.View>
            </Animated.View>
          )}
        </View>
      </GestureDetector>
      <ViewerBar item={item} away={!barShown || closing} style={styles.bar} onClose={close} />
    </View>
  )
}

/** A video takes the sound over from the player, but not from a call. */
function VideoBody({ uri }: { uri: string }) {
  const [inCall] = useState(() => useCall.getState().call !== null)
  useEffect(() => usePlayer.getState().pause(), [])
  return <VideoPlayer uri={uri} mixes={inCall} />
}

const spread = `${50 * (1 - SHARPNESS)}%` as const

const look = StyleSheet.create({
  // A browser would take a double tap for a choice of words, and colour all of the picture.
  layer: { ...StyleSheet.absoluteFill, userSelect: 'none' },
  backdrop: { backgroundColor: washes.dim },
  clip: { position: 'absolute', overflow: 'hidden' },
  picture: {
    position: 'absolute',
    left: spread,
    top: spread,
    width: `${100 * SHARPNESS}%`,
    height: `${100 * SHARPNESS}%`,
    transform: [{ scale: 1 / SHARPNESS }],
  },
})
