import { memo } from 'react'
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native'
import type { SearchHit } from '@/core/protocol'
import { dirStyle, langDir, withNumbersInOrder, writtenDir } from '@/i18n/direction'
import { formatClock } from '@/i18n/format'
import { t } from '@/i18n/text'
import { swapIn, swapOut } from '@/ui/chatAnim'
import { Moving } from '@/ui/Moving'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'

interface SearchHitsProps {
  hits: SearchHit[]
  onPick: (hit: SearchHit) => void
}

/** What the search found, over the messages. */
export function SearchHits({ hits, onPick }: SearchHitsProps) {
  return (
    <Moving entering={swapIn} exiting={swapOut} style={styles.panel}>
      <FlatList
        data={hits}
        keyExtractor={(hit) => String(hit.id)}
        renderItem={({ item }) => <HitRow hit={item} onPick={onPick} />}
        ListEmptyComponent={<Text style={[styles.nothing, dirStyle(langDir())]}>{t('chat.noResults')}</Text>}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.list}
      />
    </Moving>
  )
}

const HitRow = memo(function HitRow({ hit, onPick }: { hit: SearchHit; onPick: SearchHitsProps['onPick'] }) {
  return (
    <Pressable
      testID="search-hit"
      accessibilityRole="button"
      android_ripple={ROW_RIPPLE}
      onPress={() => onPick(hit)}
      style={({ pressed }) => [styles.row, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
    >
      <View style={styles.head}>
        <Text numberOfLines={1} style={[styles.sender, textAt('left', writtenDir(hit.senderName))]}>
          {hit.senderName}
        </Text>
        <Text style={styles.time}>{formatClock(hit.createdAt)}</Text>
      </View>
      <Text numberOfLines={2} style={[styles.content, dirStyle(writtenDir(hit.content))]}>
        {withNumbersInOrder(hit.content)}
      </Text>
    </Pressable>
  )
})

const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, backgroundColor: colors.bgPrimary },
  list: { paddingVertical: 6 },
  nothing: {
    padding: 24,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 14,
    textAlign: 'center',
  },
  row: { gap: 3, paddingHorizontal: 16, paddingVertical: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  sender: {
    flex: 1,
    color: colors.accent,
    fontFamily: fonts.semibold,
    fontSize: 13,
  },
  time: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 11.5 },
  content: { color: colors.textPrimary, fontFamily: fonts.regular, fontSize: 14, lineHeight: 21 },
})
