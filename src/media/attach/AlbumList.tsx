import { Pressable, ScrollView, StyleSheet, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import type { GalleryAlbum } from '@/platform/types'
import { Picture } from '@/platform/views/Picture'
import { swapIn, swapOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { useThumb } from './thumbs'

const COVER = 46
const COVER_PIXELS = 160

interface AlbumListProps {
  albums: GalleryAlbum[] | null
  chosen: string | null
  newest: string | undefined
  bottom: number
  onPick: (id: string | null) => void
}

/** The folders of the phone, over the grid. */
export function AlbumList({ albums, chosen, newest, bottom, onPick }: AlbumListProps) {
  const rows = albums && [{ id: null, name: t('gallery.allMedia'), cover: newest, count: null }, ...albums]
  return (
    <Moving entering={swapIn} exiting={swapOut} style={styles.panel}>
      {rows ? (
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={{ paddingBottom: bottom }}>
          {rows.map(({ id, name, cover, count }) => (
            <AlbumRow
              key={id ?? ''}
              name={name || t('gallery.title')}
              cover={cover}
              count={count}
              selected={id === chosen}
              onPress={() => onPick(id)}
            />
          ))}
        </ScrollView>
      ) : (
        <SlowSpinner style={styles.waiting} />
      )}
    </Moving>
  )
}

interface AlbumRowProps {
  name: string
  cover: string | undefined
  count: number | null
  selected: boolean
  onPress: () => void
}

function AlbumRow({ name, cover, count, selected, onPress }: AlbumRowProps) {
  return (
    <Pressable
      onPress={onPress}
      android_ripple={ROW_RIPPLE}
      accessibilityRole="button"
      aria-selected={selected}
      style={({ pressed }) => [
        styles.row,
        { backgroundColor: selected ? colors.accentSoft : pressedBg(pressed, ROW_RIPPLE.color) },
      ]}
    >
      <View style={styles.cover}>{cover && <AlbumCover uri={cover} />}</View>
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {count !== null && (
          <AppText side="left" style={styles.count}>
            {tp('gallery.items', count)}
          </AppText>
        )}
      </View>
    </Pressable>
  )
}

function AlbumCover({ uri }: { uri: string }) {
  const thumb = useThumb(uri, COVER_PIXELS)
  return thumb === undefined ? null : <Picture uri={thumb ?? uri} />
}

const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, backgroundColor: colors.bgSecondary },
  waiting: { marginTop: 40 },
  row: { height: 64, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  cover: {
    width: COVER,
    height: COVER,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: colors.bgTertiary,
  },
  words: { flex: 1, gap: 2 },
  name: { ...textStyles.label, color: colors.textPrimary },
  count: { ...textStyles.hint, color: colors.textMuted },
})
