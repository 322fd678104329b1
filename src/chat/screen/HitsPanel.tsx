import type { ReactElement, ReactNode } from 'react'
import { FlatList, StyleSheet, Text, View } from 'react-native'
import { useName } from '@/core/displayNames'
import type { SearchHit } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { formatRelative } from '@/i18n/format'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { swapIn, swapOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

interface HitsPanelProps {
  hits: SearchHit[]
  /** Said when there are none. */
  nothing: string
  /** They are missing because the search did not work. */
  failed?: boolean
  renderHit: (hit: SearchHit) => ReactElement
}

/** What a search found, over the messages. */
export function HitsPanel({ hits, nothing, failed = false, renderHit }: HitsPanelProps) {
  return (
    <Moving entering={swapIn} exiting={swapOut} style={styles.panel}>
      <FlatList
        data={hits}
        keyExtractor={(hit) => String(hit.id)}
        renderItem={({ item }) => renderHit(item)}
        ListEmptyComponent={
          <AppText accessibilityLiveRegion="polite" style={[styles.nothing, failed && styles.failed]}>
            {nothing}
          </AppText>
        }
        keyboardShouldPersistTaps="handled"
        {...hideOnDrag}
        contentContainerStyle={styles.list}
      />
    </Moving>
  )
}

interface HitLinesProps {
  hit: SearchHit
  onPress: () => void
  /** What is shown of its words; they run as the whole message does. */
  children: ReactNode
}

/** One found message. */
export function HitLines({ hit, onPress, children }: HitLinesProps) {
  const name = useName(hit.senderId, hit.senderName)
  return (
    <PressRow testID="search-hit" accessibilityRole="button" onPress={onPress} style={styles.row}>
      <View style={styles.head}>
        <OneLine style={[styles.sender, textAt('left', writtenDir(name))]}>{name}</OneLine>
        <Text style={styles.time}>{formatRelative(hit.createdAt, serviceNow())}</Text>
      </View>
      <Text numberOfLines={2} style={[styles.content, dirStyle(writtenDir(hit.content))]}>
        {children}
      </Text>
    </PressRow>
  )
}

const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, backgroundColor: colors.bgPrimary },
  list: { paddingVertical: 6 },
  nothing: { ...textStyles.body, padding: 24, color: colors.textMuted, textAlign: 'center' },
  failed: { color: colors.danger },
  row: { gap: 3, paddingHorizontal: 16, paddingVertical: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  sender: { ...textStyles.note, fontFamily: fonts.semibold, flex: 1, color: colors.accent },
  time: { ...textStyles.hint, color: colors.textMuted },
  content: { ...textStyles.body, color: colors.textPrimary },
})
