import { type ReactNode, useMemo, useRef } from 'react'
import type { View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useCall } from '@/calls/callStore'
import { t } from '@/i18n/text'
import { useInert } from '@/platform/keyboard/inert'
import { useLatest } from '@/ui/useLatest'
import { type LayerMotion, usePipGesture } from './layerMotion'
import type { LayerPartProps } from './layerProps'

interface FloatingBodyProps extends LayerPartProps {
  motion: LayerMotion
  look: object
  children: ReactNode
}

/** The small picture, under the finger; or hidden where it would be. */
export function FloatingBody({ video, motion, look, children, ...props }: FloatingBodyProps) {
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
    onKeyDown(event: { key: string; preventDefault: () => void }) {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      onSwap()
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
