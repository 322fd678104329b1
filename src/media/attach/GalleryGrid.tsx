import { useCallback, useEffect, useRef } from 'react'
import { type FlatList, PixelRatio, StyleSheet } from 'react-native'
import { GestureDetector, type NativeGesture } from 'react-native-gesture-handler'
import Animated, { type ScrollHandlerProcessed } from 'react-native-reanimated'
import { t } from '@/i18n/text'
import { tileSize } from '@/media/files/galleryRules'
import type { GalleryItem } from '@/platform/types'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { thumbSize } from './attachRules'
import { GalleryTile } from './GalleryTile'

const COLUMNS = 3
const GAP = 2
/** Stands in the first place where the phone shows the app only some of its pictures. */
const MORE = 'more'

interface GalleryGridProps {
  items: GalleryItem[]
  albumId: string | null
  selected: string[]
  partial: boolean
  width: number
  /** What the bar covers below. */
  bottom: number
  scrollEnabled: boolean
  gesture: NativeGesture
  onScroll: ScrollHandlerProcessed
  onToggle: (item: GalleryItem) => void
  onMore: () => void
  onEnd: () => void
}

export function GalleryGrid(props: GalleryGridProps) {
  const { items, albumId, selected, partial, width, bottom, scrollEnabled, gesture, onToggle, onMore } = props
  const side = tileSize(width, COLUMNS, GAP)
  const pixels = thumbSize(side, PixelRatio.get())
  const data: (GalleryItem | typeof MORE)[] = partial ? [MORE, ...items] : items
  const list = useRef<FlatList<GalleryItem | typeof MORE>>(null)
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [albumId])

  const renderItem = useCallback(
    ({ item }: { item: GalleryItem | typeof MORE }) =>
      item === MORE ? (
        <MoreTile side={side} onPress={onMore} />
      ) : (
        <GalleryTile
          item={item}
          side={side}
          pixels={pixels}
          number={selected.indexOf(item.id) + 1}
          onToggle={onToggle}
        />
      ),
    [side, pixels, selected, onToggle, onMore],
  )
  return (
    <GestureDetector gesture={gesture}>
      <Animated.FlatList
        ref={list}
        data={data}
        renderItem={renderItem}
        keyExtractor={(item) => (item === MORE ? MORE : item.id)}
        numColumns={COLUMNS}
        columnWrapperStyle={styles.row}
        contentContainerStyle={[styles.content, { paddingBottom: bottom }]}
        scrollEnabled={scrollEnabled}
        onScroll={props.onScroll}
        scrollEventThrottle={16}
        onEndReached={props.onEnd}
        onEndReachedThreshold={1.5}
        initialNumToRender={24 / COLUMNS}
        maxToRenderPerBatch={18 / COLUMNS}
        windowSize={7}
        removeClippedSubviews
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
      />
    </GestureDetector>
  )
}

function MoreTile({ side, onPress }: { side: number; onPress: () => void }) {
  return (
    <PressScale
      scaleTo={0.94}
      onPress={onPress}
      accessibilityRole="button"
      style={[styles.more, { width: side, height: side }]}
    >
      <Icon name="plus" size={26} color={colors.accent} />
      <AppText numberOfLines={2} style={styles.moreText}>
        {t('gallery.pickMore')}
      </AppText>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  row: { gap: GAP },
  content: { gap: GAP },
  more: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 6,
    backgroundColor: colors.bgTertiary,
  },
  moreText: {
    ...textStyles.hint,
    fontFamily: fonts.medium,
    color: colors.textSecondary,
    textAlign: 'center',
  },
})
