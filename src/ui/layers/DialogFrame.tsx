import { type ReactNode, useEffect } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { KeyboardSpace } from '@/ui/fields/KeyboardSpace'
import { easing, spring, timing } from '@/ui/motion/motion'
import { useHeld } from '@/ui/motion/usePresence'
import { colors } from '@/ui/theme'
import { ToastLayer } from '@/ui/toast/ToastView'
import { Layer } from './layerHost'
import { useLayerPresence } from './useLayerPresence'

const BACKDROP_IN = { duration: 200, easing: easing.outQuint }
const SCALE_FROM = 0.9
const SCALE_OUT = 0.95

interface DialogFrameProps {
  visible: boolean
  /** The back key. */
  onRequestClose: () => void
  onBackdropPress?: () => void
  keyboardAvoiding?: boolean
  /** Space kept free around the card. */
  padding?: number
  /** The dialog has left the screen. */
  onClosed?: () => void
  children: ReactNode
}

/** The frame of every centred dialog. Only its owner closes it. */
export function DialogFrame(props: DialogFrameProps) {
  const { onRequestClose, keyboardAvoiding = false, onClosed, children } = props
  const { visible, present, gone } = useLayerPresence(props.visible, onClosed)
  const content = useHeld(children, visible)
  if (!present) return null

  return (
    <Layer active={visible} onBack={() => visible && onRequestClose()} underNavigationBar={!keyboardAvoiding}>
      <DialogBody {...props} visible={visible} onGone={gone}>
        {content}
      </DialogBody>
      <ToastLayer active={visible} />
    </Layer>
  )
}

function DialogBody({
  visible,
  onBackdropPress,
  keyboardAvoiding = false,
  padding = 24,
  onGone,
  children,
}: DialogFrameProps & { onGone: () => void }) {
  const backdrop = useSharedValue(0)
  const opacity = useSharedValue(0)
  const scale = useSharedValue(SCALE_FROM)

  useEffect(() => {
    if (visible) {
      backdrop.set(withTiming(1, BACKDROP_IN))
      opacity.set(withTiming(1, timing.fadeIn))
      scale.set(withSpring(1, spring.fastSpatial))
      return
    }
    opacity.set(withTiming(0, timing.fadeOut))
    scale.set(withTiming(SCALE_OUT, timing.fadeOut))
    backdrop.set(
      withTiming(0, timing.fadeOut, (finished) => {
        if (finished) scheduleOnRN(onGone)
      }),
    )
  }, [visible, onGone, backdrop, opacity, scale])

  const backdropStyle = useAnimatedStyle(() => ({ opacity: backdrop.get() }))
  const cardStyle = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ scale: scale.get() }],
  }))

  const centred = (
    <View style={[styles.centre, { padding }]} pointerEvents="box-none">
      <Animated.View style={cardStyle} pointerEvents="box-none">
        {children}
      </Animated.View>
    </View>
  )
  return (
    <>
      <Animated.View style={[styles.backdrop, backdropStyle]} pointerEvents="none" />
      <Pressable
        accessible={false}
        tabIndex={-1}
        style={styles.around}
        onPress={() => visible && onBackdropPress?.()}
      />
      {keyboardAvoiding ? <KeyboardSpace>{centred}</KeyboardSpace> : centred}
    </>
  )
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.overlay },
  around: { ...StyleSheet.absoluteFill, cursor: 'auto' },
  centre: { flex: 1, justifyContent: 'center' },
})
