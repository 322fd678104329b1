import { memo, useState } from 'react'
import { StyleSheet } from 'react-native'
import Animated from 'react-native-reanimated'
import { FIT_KEEP, floatingFit, type VideoFit, videoFit } from '@/calls/video/fitRules'
import { noteLkFrameSize } from '@/calls/video/videoFrames'
import { Moving } from '@/ui/motion/Moving'
import { colors, shadows, washes, whiteA } from '@/ui/theme'
import { callColors } from '../callColors'
import { SelfCameraView, VideoFrame } from '../VideoViews'
import { AvatarFace } from './AvatarFace'
import { FloatingBody } from './FloatingBody'
import { LayerControls } from './LayerControls'
import { LAYER_IN, LAYER_OUT, useLayerMotion } from './layerMotion'
import type { CallLayerProps, LayerPictureProps } from './layerProps'
import { LayerTouchArea } from './LayerTouchArea'
import { layerTier } from './layoutRules'
import type { CallSlot } from './stageTypes'
import { type PersonVideo, usePersonVideo } from './usePersonVideo'

/** One person of the call, on the stage, in a tile or in the small picture. */
export const CallLayer = memo(function CallLayer(props: CallLayerProps) {
  const { person, isMe, slot, from } = props
  const video = usePersonVideo(person, isMe)
  const fit = useFit(props, video)
  const motion = useLayerMotion(slot, from)
  const floats = layerTier(slot.kind) === 3
  const look = [styles.body, slot.kind === 'pip' && styles.pip]
  const content = (
    <>
      <Animated.View
        pointerEvents="none"
        style={[StyleSheet.absoluteFill, { backgroundColor: groundOf(slot, video.any) }, motion.ground]}
      />
      <LayerTouchArea {...props} video={video} fit={fit}>
        <LayerContent {...props} video={video} fit={fit} />
      </LayerTouchArea>
      <LayerControls {...props} video={video} />
    </>
  )
  return (
    <Moving
      entering={from ? undefined : LAYER_IN}
      exiting={LAYER_OUT}
      pointerEvents={slot.kind === 'hidden' ? 'none' : 'box-none'}
      style={[styles.place, { zIndex: layerTier(slot.kind) }, motion.place]}
    >
      {floats ? (
        <FloatingBody {...props} video={video} motion={motion} look={look}>
          {content}
        </FloatingBody>
      ) : (
        <Animated.View style={[look, motion.body]}>{content}</Animated.View>
      )}
    </Moving>
  )
})

function groundOf({ kind }: CallSlot, hasVideo: boolean): string {
  if (hasVideo) return washes.dim
  return kind === 'stage' ? callColors.stage : colors.bgSecondary
}

/** While it floats, a picture keeps the fit that it had before: on its way there it would jump. */
function useFit({ isMe, slot, from = slot }: CallLayerProps, { own, size, aspect }: PersonVideo): VideoFit {
  const [frameW, frameH] = own ? [aspect, 1] : [size?.w ?? 0, size?.h ?? 0]
  const fitIn = ({ kind, w, h }: CallSlot) => {
    const minKeep = FIT_KEEP[kind === 'stage' ? 'stage' : 'tile']
    return videoFit(frameW, frameH, w, h, { screen: !isMe && Boolean(size?.screen), minKeep })
  }
  const fit = fitIn(slot)
  const [kept, setKept] = useState(() => fitIn(from))
  const floats = slot.kind === 'pip'
  if (!floats && fit !== kept) setKept(fit)
  return floats ? floatingFit(fit, kept) : fit
}

function LayerContent({ person, slot, columns, video, fit }: LayerPictureProps) {
  const { kind, w, h } = slot
  const { own, frame, size, speaking } = video
  const zOrder = Number(kind === 'pip')
  if (own) return <SelfCameraView fit={fit} zOrder={zOrder} />
  if (frame)
    return (
      <VideoFrame
        uri={frame}
        fit={fit}
        zOrder={zOrder}
        aspect={size ? size.w / size.h : 0}
        boxAspect={h > 0 ? w / h : 0}
        onSize={size?.screen ? (width, height) => noteLkFrameSize(person.userId, width, height) : undefined}
      />
    )
  const isStage = kind === 'stage'
  return <AvatarFace person={person} size={faceSize(slot, columns)} speaking={speaking} named={isStage} />
}

function faceSize({ kind, w, h }: CallSlot, columns: number): number {
  if (kind === 'stage') return 112
  if (kind === 'pip') return 56
  return Math.max(40, Math.min(columns === 1 ? 88 : 64, Math.round(h * 0.42), Math.round(w * 0.5)))
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  body: { flex: 1, overflow: 'hidden' },
  pip: { borderWidth: 1, borderColor: whiteA(0.14), boxShadow: shadows.menu },
})
