import { memo } from 'react'
import { Pressable, StyleSheet } from 'react-native'
import type { GifItem } from '@/core/protocol'
import { t } from '@/i18n/text'
import { gifFileUrl } from '@/messaging/messages/gifRules'
import { Picture } from '@/platform/views/Picture'
import { colors } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import type { GifPlace } from './gifLayoutRules'

interface GifCellProps extends GifPlace {
  sticker: boolean
  onPick: (item: GifItem) => void
}

export const GifCell = memo(function GifCell({ it, x, y, w, h, sticker, onPick }: GifCellProps) {
  const picture = usePictureSource(gifFileUrl(it.id))
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={it.title || t(sticker ? 'chat.panelStickers' : 'chat.panelGifs')}
      onPress={() => onPick(it)}
      style={({ pressed }) => [
        styles.cell,
        { left: x, top: y, width: w, height: h },
        !sticker && styles.ground,
        pressed && styles.pressed,
      ]}
    >
      {picture && <Picture {...picture} fit={sticker ? 'contain' : 'cover'} />}
    </Pressable>
  )
})

const styles = StyleSheet.create({
  cell: { position: 'absolute', borderRadius: 10, overflow: 'hidden' },
  ground: { backgroundColor: colors.bgTertiary },
  pressed: { opacity: 0.7 },
})
