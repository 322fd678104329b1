import { useEffect, useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useVideoFrames } from '@/calls/video/videoFrames'
import { isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { Layer } from '@/ui/layers/layerHost'
import { PressScale } from '@/ui/motion/PressScale'
import { useHeld, usePresence } from '@/ui/motion/usePresence'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles, washes } from '@/ui/theme'
import { ToastLayer } from '@/ui/toast/ToastView'
import { useLatest } from '@/ui/useLatest'
import type { Rect } from '../stage/stageTypes'
import { useFullSize } from '../useFullSize'
import { VideoFrame } from '../VideoViews'
import { useCallViewerMotion } from './callViewerMotion'
import { fittedSize, zoomFrom } from './viewerRules'

/** A video that was opened out of its tile. */
export interface VideoPin {
  /** Of the user. */
  id: number
  name: string
  /** Of the tile, in the window. */
  rect: Rect
  /** The tile showed a part of the picture only. */
  cover: boolean
}

interface CallVideoViewerProps {
  /** null while the viewer is closed. */
  pin: VideoPin | null
  onClose: () => void
}

/** Somebody's video over everything, grown out of its tile. */
export function CallVideoViewer({ pin, onClose }: CallVideoViewerProps) {
  const isOpen = pin !== null
  const [present, finish] = usePresence(isOpen)
  const held = useHeld(pin, isOpen)
  const close = useLatest(() => {
    if (isOpen) onClose()
  })
  if (!present || !held) return null
  return (
    <Layer active={isOpen} onBack={close}>
      <ViewerBody pin={held} open={isOpen} onClose={close} onExited={finish} />
      <ToastLayer active={isOpen} />
    </Layer>
  )
}

interface ViewerBodyProps {
  pin: VideoPin
  open: boolean
  onClose: () => void
  /** The picture lies in its tile again. */
  onExited: () => void
}

function ViewerBody({ pin, open, onClose, onExited }: ViewerBodyProps) {
  const { id, name, rect, cover } = pin
  const insets = useSafeAreaInsets()
  const { view, size, isMeasured } = useFullSize()
  const { w, h } = size

  const live = useVideoFrames(({ frames }) => frames[id])
  const shape = useVideoFrames(({ sizes }) => (sizes[id] ? sizes[id].w / sizes[id].h : 0))
  // The last picture goes back into its tile, also when the video has ended.
  const frame = useHeld(live, Boolean(live))
  const aspect = useHeld(shape, Boolean(live))
  const box = useMemo(
    () => ({ w, h, content: fittedSize(aspect, w, h), from: zoomFrom(rect, w, h, aspect, cover) }),
    [w, h, aspect, rect, cover],
  )
  const motion = useCallViewerMotion(box, onClose)
  const { start, leave } = motion
  useEffect(() => {
    if (!open) leave(onExited)
    else if (isMeasured) start()
  }, [open, isMeasured, start, leave, onExited])

  return (
    <View {...view} style={StyleSheet.absoluteFill} pointerEvents={open ? 'auto' : 'none'}>
      <Animated.View pointerEvents="none" style={[styles.backdrop, motion.backdrop]} />
      <GestureDetector gesture={motion.gesture}>
        <View
          style={StyleSheet.absoluteFill}
          accessible
          accessibilityLabel={t('call.videoOf', { name: isolate(name) })}
        >
          <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, motion.picture]}>
            {frame && <VideoFrame uri={frame} fit="contain" aspect={aspect} boxAspect={w / h} />}
          </Animated.View>
        </View>
      </GestureDetector>
      <Animated.View pointerEvents="box-none" style={[styles.bar, { top: insets.top + 10 }, motion.bar]}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        <PressScale
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('common.close')}
          onPress={onClose}
        >
          <Icon name="minimize" size={20} color={colors.textHeading} />
        </PressScale>
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: washes.dim },
  bar: {
    position: 'absolute',
    left: 12,
    right: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: 42,
    paddingHorizontal: 16,
    borderRadius: 21,
    backgroundColor: washes.onPicture,
  },
  name: { ...textStyles.body, fontFamily: fonts.semibold, flex: 1, color: colors.textHeading },
})
