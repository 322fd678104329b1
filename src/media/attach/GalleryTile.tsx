import { memo, useEffect, useRef } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { dirStyle } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { formatDuration } from '@/media/files/galleryRules'
import { openMediaFrom } from '@/media/openMediaFrom'
import { openMediaViewer } from '@/media/viewer/MediaViewer'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import type { GalleryItem } from '@/platform/types'
import { Picture } from '@/platform/views/Picture'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { duration, easing } from '@/ui/motion/motion'
import { threshold } from '@/ui/motion/motionRules'
import { colors, fonts, textStyles, washes, whiteA } from '@/ui/theme'
import { useThumb } from './thumbs'

const CHOSEN_SCALE = 0.86

interface GalleryTileProps {
  item: GalleryItem
  side: number
  /** Of its thumbnail, in px of the screen. */
  pixels: number
  /** Its place among the chosen, 0 for none. */
  number: number
  onToggle: (item: GalleryItem) => void
}

/** A photo or video of the grid: a tap chooses it, a long press shows it whole. */
export const GalleryTile = memo(function GalleryTile({
  item,
  side,
  pixels,
  number,
  onToggle,
}: GalleryTileProps) {
  const { uri, kind, name } = item
  const picture = useRef<View>(null)
  const isChosen = number > 0
  const length = kind === 'video' && item.duration > 0 ? formatDuration(item.duration) : ''

  const preview = () => {
    haptic('longPress')
    softKeyboard.hide()
    void openMediaFrom(picture.current, { uri, type: kind, fileName: name, local: true }, openMediaViewer, 0)
  }
  return (
    <Pressable
      onPress={() => onToggle(item)}
      onLongPress={preview}
      delayLongPress={threshold.longPressMs}
      accessibilityRole="checkbox"
      aria-checked={isChosen}
      accessibilityLabel={`${t(kind === 'video' ? 'gallery.video' : 'gallery.photo')} ${length}`.trim()}
      accessibilityHint={t(isChosen ? 'gallery.deselect' : 'gallery.select')}
      style={[styles.tile, { width: side, height: side }]}
    >
      <Shrinking on={isChosen}>
        <View ref={picture} collapsable={false} style={StyleSheet.absoluteFill}>
          <TilePicture item={item} pixels={pixels} />
        </View>
      </Shrinking>
      {kind === 'video' && (
        <View style={styles.video}>
          <Icon name="play" size={10} color={colors.textHeading} filled />
          {length !== '' && <Text style={[styles.length, dirStyle('ltr')]}>{length}</Text>}
        </View>
      )}
      <View style={[styles.check, isChosen && styles.checked]}>
        {isChosen && <Text style={styles.number}>{localDigits(number)}</Text>}
      </View>
    </Pressable>
  )
})

function TilePicture({ item: { uri, kind }, pixels }: Pick<GalleryTileProps, 'item' | 'pixels'>) {
  const thumb = useThumb(uri, pixels)
  const shown = thumb === null && kind === 'image' ? uri : thumb
  return shown ? <Picture uri={shown} /> : null
}

function Shrinking({ on, children }: { on: boolean; children: React.ReactNode }) {
  const scale = useSharedValue(on ? CHOSEN_SCALE : 1)
  useEffect(() => {
    scale.set(withTiming(on ? CHOSEN_SCALE : 1, { duration: duration.short, easing: easing.outQuint }))
  }, [on, scale])
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }))
  return <Animated.View style={[StyleSheet.absoluteFill, style]}>{children}</Animated.View>
}

const styles = StyleSheet.create({
  tile: { overflow: 'hidden', backgroundColor: colors.bgTertiary },
  video: {
    position: 'absolute',
    left: 5,
    bottom: 5,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: 8,
    backgroundColor: washes.onPicture,
  },
  length: { ...textStyles.tiny, color: colors.textHeading },
  check: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: whiteA(0.9),
    backgroundColor: washes.onPicture,
  },
  checked: { borderColor: colors.accent, backgroundColor: colors.accent },
  number: { ...textStyles.hint, fontFamily: fonts.bold, color: colors.composerOnAccent },
})
