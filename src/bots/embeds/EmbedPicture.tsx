import { useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t } from '@/i18n/text'
import { type MediaItem, openMediaFrom } from '@/media/openMediaFrom'
import { imageButton } from '@/platform/views/imageButton'
import { Picture } from '@/platform/views/Picture'
import { colors } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'

const RADIUS = 6
const UNKNOWN_RATIO = 16 / 9
const LEAST_RATIO = 0.6

interface EmbedPictureProps {
  src: string
  kind: 'thumb' | 'image'
  live: boolean
  onOpenMedia?: (item: MediaItem) => void
}

/** A picture of a card, which opens in the viewer. */
export function EmbedPicture({ src, kind, live, onOpenMedia }: EmbedPictureProps) {
  const view = useRef<View>(null)
  const [ratio, setRatio] = useState(UNKNOWN_RATIO)
  const uri = absoluteUrl(src)
  const picture = usePictureSource(src)
  if (!uri) return null
  const isThumb = kind === 'thumb'
  return (
    <Pressable
      ref={view}
      {...imageButton}
      accessibilityLabel={t('bots.openPicture')}
      disabled={!live || !onOpenMedia}
      onPress={() => void openMediaFrom(view.current, { uri, type: 'image' }, onOpenMedia, RADIUS)}
      style={({ pressed }) => [
        styles.box,
        isThumb ? styles.thumb : [styles.image, { aspectRatio: ratio }],
        pressed && styles.pressed,
      ]}
    >
      {picture && (
        <Picture
          {...picture}
          fit={isThumb ? 'cover' : 'contain'}
          onLoad={({ width, height }) => {
            if (width > 0 && height > 0) setRatio(Math.max(LEAST_RATIO, width / height))
          }}
        />
      )}
    </Pressable>
  )
}

/** The small round picture beside a name. */
export function RoundPicture({ src, size }: { src: string | undefined; size: number }) {
  const picture = usePictureSource(src)
  if (!absoluteUrl(src)) return null
  return (
    <View style={[styles.box, { width: size, height: size, borderRadius: size / 2 }]}>
      {picture && <Picture {...picture} />}
    </View>
  )
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden', borderRadius: RADIUS, backgroundColor: colors.bgTertiary },
  thumb: { width: 72, height: 72 },
  image: { width: '100%', maxHeight: 320, marginTop: 8 },
  pressed: { opacity: 0.85 },
})
