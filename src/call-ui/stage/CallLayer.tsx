import { memo, useMemo, useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useCall } from '@/calls/callStore'
import { FIT_KEEP, floatingFit, type VideoFit, videoFit } from '@/calls/fitRules'
import { noteLkFrameSize } from '@/calls/videoFrames'
import type { CallParticipant } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useInert } from '@/platform/inert'
import { Moving } from '@/ui/Moving'
import { colors, shadows, washes, whiteA } from '@/ui/theme'
import { useLatest } from '@/ui/usePresence'
import { callColors } from '../callColors'
import { SelfCameraView, VideoFrame } from '../VideoViews'
import { AvatarFace } from './AvatarFace'
import { LayerControls } from './LayerControls'
import { LAYER_IN, LAYER_OUT, useLayerMotion, usePipGesture } from './layerMotion'
import { layerTier } from './layoutRules'
import type { CallSlot, Rect } from './stageTypes'
import { hasMenu, type LayerTouch, takesTouches, tapAction } from './touchRules'
import { type PersonVideo, usePersonVideo } from './usePersonVideo'

export interface CallLayerProps {
  /** With the name to show. */
  person: CallParticipant
  isMe: boolean
  slot: CallSlot
  /** Of the grid. */
  columns: number
  /** How much of the screen the header and the buttons cover. */
  insetTop: number
  insetBottom: number
  /** How far the header and the buttons are shown, from 0 to 1. */
  chrome: { get(): number }
  chromeShown: boolean
  corners: Rect[]
  /** -1 without a small picture. */
  pipCorner: number
  stageOpensVideo: boolean
  focused: boolean
  /** The layer that this one takes over from. */
  from?: CallSlot
  onSnap: (corner: number) => void
  onSwap: () => void
  onDragStart: () => void
  onStagePress: () => void
  /** `rect`: in the window. */
  onOpenVideo: (userId: number, rect: Rect, cover: boolean) => void
  onMenu: (userId: number) => void
  /** null: back to the plain grid. Left out where there is nobody to choose from. */
  onFocus?: (userId: number | null) => void
}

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

type ContentProps = CallLayerProps & { video: PersonVideo; fit: VideoFit }

function LayerContent({ person, slot, columns, video, fit }: ContentProps) {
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

function touchLabel({ person, isMe, focused, onFocus, slot }: CallLayerProps, { frame, size }: PersonVideo) {
  const name = isolate(person.name)
  if (!frame)
    return hasMenu({ isMe, ringing: Boolean(person.ringing) }) ? t('call.userOptions', { name }) : undefined
  if (slot.kind === 'tile' && onFocus && !focused) return t('call.showBig', { name })
  return t(size?.screen ? 'call.screenOf' : 'call.videoOf', { name })
}

/** The whole layer takes taps, but for what floats. */
function LayerTouchArea({ video, fit, children, ...props }: ContentProps & { children: React.ReactNode }) {
  const { person, isMe, slot, focused, onFocus, chromeShown, stageOpensVideo } = props
  const { userId } = person
  const area = useRef<View>(null)
  const touch: LayerTouch = {
    kind: slot.kind,
    received: video.frame !== undefined,
    ownVideo: video.own,
    isMe,
    ringing: Boolean(person.ringing),
    focused,
    canFocus: onFocus !== undefined,
    chromeShown,
    stageOpensVideo,
  }
  const acts = {
    chrome: props.onStagePress,
    video: () =>
      area.current?.measureInWindow((x, y, w, h) =>
        props.onOpenVideo(userId, { x, y, w, h }, fit === 'cover'),
      ),
    focus: () => onFocus?.(userId),
    unfocus: () => onFocus?.(null),
    menu: () => props.onMenu(userId),
  }
  const press = () => {
    const action = tapAction(touch)
    if (action) acts[action]()
  }
  // The button that asks for a shared screen would lie over the face.
  const place = [styles.area, slot.kind === 'tile' && video.offersScreen && styles.aboveButton]
  if (!takesTouches(touch))
    return (
      <View pointerEvents="none" style={place}>
        {children}
      </View>
    )
  const label = touchLabel(props, video)
  return (
    <Pressable
      ref={area}
      accessibilityRole={label ? 'button' : undefined}
      accessibilityLabel={label}
      onPress={press}
      onLongPress={hasMenu(touch) ? acts.menu : undefined}
      style={place}
    >
      {children}
    </Pressable>
  )
}

interface FloatingBodyProps extends CallLayerProps {
  video: PersonVideo
  motion: ReturnType<typeof useLayerMotion>
  look: object
  children: React.ReactNode
}

/** The small picture, under the finger; or hidden where it would be. */
function FloatingBody({ video, motion, look, children, ...props }: FloatingBodyProps) {
  const { slot, corners, onSnap, onSwap, onDragStart } = props
  const isHere = slot.kind === 'pip'
  const view = useRef<View>(null)
  useInert(view, !isHere)
  const flip = useLatest(() => void useCall.getState().flipCamera())
  const gesture = usePipGesture(motion.values, {
    enabled: isHere,
    corners,
    canFlip: video.canFlip,
    onDragStart,
    onSnap,
    onSwap,
    onFlip: flip,
  })
  const actions = useMemo(
    () => [{ name: 'activate' }, ...(video.canFlip ? [{ name: 'flip', label: t('call.switchCam') }] : [])],
    [video.canFlip],
  )
  const keys = {
    onKeyDown({ key }: { key: string }) {
      if (key === 'Enter' || key === ' ') onSwap()
    },
  }
  return (
    <GestureDetector gesture={gesture}>
      <Animated.View
        {...keys}
        ref={view}
        aria-hidden={!isHere}
        accessible={isHere}
        accessibilityRole="button"
        accessibilityLabel={t('call.swapVideo')}
        accessibilityActions={actions}
        onAccessibilityAction={({ nativeEvent }) => (nativeEvent.actionName === 'flip' ? flip() : onSwap())}
        style={[look, motion.body]}
      >
        {children}
      </Animated.View>
    </GestureDetector>
  )
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  body: { flex: 1, overflow: 'hidden' },
  pip: { borderWidth: 1, borderColor: whiteA(0.14), boxShadow: shadows.menu },
  area: { flex: 1, alignItems: 'center', justifyContent: 'center', cursor: 'auto' },
  aboveButton: { paddingBottom: 44 },
})
