import { useEffect } from 'react'
import { Pressable, StyleSheet } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { t } from '@/i18n/text'
import { Picture } from '@/platform/Picture'
import { type OverlayControl, showOverlay } from '@/ui/layers/overlay'
import { timing } from '@/ui/motion'
import { washes } from '@/ui/theme'
import type { MediaItem } from './openMediaFrom'

/** Shows a picture full screen until it is pressed. */
export function openMediaViewer({ uri }: MediaItem): void {
  showOverlay((overlay) => <Viewer uri={uri} overlay={overlay} />)
}

function Viewer({ uri, overlay: { closing, close, remove } }: { uri: string; overlay: OverlayControl }) {
  const shown = useSharedValue(0)
  useEffect(() => {
    shown.set(
      withTiming(Number(!closing), closing ? timing.fadeOut : timing.fadeIn, (finished) => {
        if (finished && closing) scheduleOnRN(remove)
      }),
    )
  }, [closing, remove, shown])
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }))
  return (
    <Animated.View style={[StyleSheet.absoluteFill, styles.ground, fade]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('common.close')}
        onPress={close}
        style={StyleSheet.absoluteFill}
      >
        <Picture uri={uri} fit="contain" />
      </Pressable>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  ground: { backgroundColor: washes.dim },
})
