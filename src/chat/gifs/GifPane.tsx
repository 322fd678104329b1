import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import {
  ActivityIndicator,
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { useStore } from 'zustand'
import { PANEL_MOST_WIDTH } from '@/chat/emoji/emojiPanelRules'
import type { GifItem } from '@/core/protocol'
import { dirStyle } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { GifCell } from './GifCell'
import { GifChips } from './GifChips'
import { gifLayout } from './gifLayoutRules'
import type { GifKind } from './gifPaneRules'
import { createGifSearch, type GifSearch } from './gifSearch'

const SIDE = 8
const LEAST_WIDTH = 120
const SCROLL_EVERY_MS = 100

const NOTES = { off: 'chat.gifOff', busy: 'chat.gifBusy', error: 'chat.gifError' } as const

interface GifPaneProps {
  kind: GifKind
  /** Of the panel. */
  width: number
  onPick: (item: GifItem) => void
}

/** GIFs or stickers to choose from, by topic. */
export const GifPane = memo(function GifPane({ kind, width, onPick }: GifPaneProps) {
  const [search] = useState(() => createGifSearch(kind))
  const { chip, recent, found, status } = useStore(search.store)
  const items = chip === 'recent' ? recent : found
  const isEmpty = status === 'ok' && items.length === 0
  const noRecent = kind === 'stickers' ? 'chat.stickerNoRecent' : 'chat.gifNoRecent'
  const note = isEmpty
    ? chip === 'recent'
      ? noRecent
      : 'chat.gifEmpty'
    : status in NOTES && NOTES[status as keyof typeof NOTES]
  return (
    <View testID="gif-pane" style={styles.pane}>
      <GifChips chip={chip} hasRecent={recent.length > 0} onChoose={search.choose} />
      {status === 'loading' ? (
        <View style={styles.middle}>
          <SlowSpinner />
        </View>
      ) : note ? (
        <Note
          text={note}
          onRetry={status === 'busy' || status === 'error' ? () => search.choose(chip) : undefined}
        />
      ) : (
        <Results key={chip} search={search} items={items} kind={kind} width={width} onPick={onPick} />
      )}
    </View>
  )
})

function Note({ text, onRetry }: { text: TextKey; onRetry?: () => void }) {
  return (
    <View style={styles.middle}>
      <AppText style={styles.note}>{t(text)}</AppText>
      {onRetry && (
        <PressScale accessibilityRole="button" onPress={onRetry} style={styles.retry}>
          <AppText style={styles.retryText}>{t('chat.gifRetry')}</AppText>
        </PressScale>
      )}
    </View>
  )
}

interface ResultsProps extends GifPaneProps {
  search: GifSearch
  items: GifItem[]
}

function Results({ search, items, kind, width, onPick }: ResultsProps) {
  const loadingMore = useStore(search.store, (state) => state.loadingMore)
  const room = Math.max(LEAST_WIDTH, Math.min(width, PANEL_MOST_WIDTH) - 2 * SIDE)
  const { cells, height } = useMemo(() => gifLayout(items, room), [items, room])
  const place = useRef({ offset: 0, viewport: 0, content: 0 })
  const look = useCallback(
    (news: Partial<typeof place.current>) => {
      Object.assign(place.current, news)
      const { offset, viewport, content } = place.current
      if (viewport > 0) search.look(offset, viewport, content)
    },
    [search],
  )
  // The first page may not fill the panel.
  useEffect(() => look({}), [items, look])
  return (
    <ScrollView
      removeClippedSubviews
      keyboardShouldPersistTaps="always"
      scrollEventThrottle={SCROLL_EVERY_MS}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => look({ viewport: nativeEvent.layout.height })}
      onContentSizeChange={(_, content) => look({ content })}
      onScroll={({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        look({
          offset: nativeEvent.contentOffset.y,
          viewport: nativeEvent.layoutMeasurement.height,
          content: nativeEvent.contentSize.height,
        })
      }
      contentContainerStyle={styles.results}
    >
      <View removeClippedSubviews style={[styles.grid, { width: room, height }]}>
        {cells.map((cell) => (
          <GifCell key={cell.it.id} {...cell} sticker={kind === 'stickers'} onPick={onPick} />
        ))}
      </View>
      {loadingMore && <ActivityIndicator size="small" color={colors.accent} style={styles.more} />}
      <Text numberOfLines={1} style={[styles.powered, dirStyle('ltr')]}>
        {`${t('chat.gifPowered')} `}
        <Text style={styles.by}>GIPHY</Text>
      </Text>
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  pane: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14, padding: 24 },
  note: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textMuted, textAlign: 'center' },
  retry: { paddingHorizontal: 18, paddingVertical: 8, borderRadius: 16, backgroundColor: colors.accentSoft },
  retryText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  results: { paddingTop: 8, paddingHorizontal: SIDE, paddingBottom: 12 },
  grid: { alignSelf: 'center' },
  more: { marginTop: 8 },
  powered: {
    ...textStyles.tiny,
    fontFamily: fonts.regular,
    marginTop: 8,
    color: colors.textMuted,
    textAlign: 'center',
  },
  by: { fontFamily: fonts.bold },
})
