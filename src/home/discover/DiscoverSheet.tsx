import { type ReactNode, useState } from 'react'
import { ActivityIndicator, FlatList, type ListRenderItem, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { FoundServer } from '@/core/protocol'
import { clip } from '@/core/textCut'
import { SERVER_QUERY_MAX } from '@/home/servers/ServerFilters'
import { t } from '@/i18n/text'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { SlidePanel } from '@/ui/layers/SlidePanel'
import { LoadFailed } from '@/ui/LoadFailed'
import { swapIn } from '@/ui/motion/chatAnim'
import { entering } from '@/ui/motion/layoutMotion'
import { duration, useReduceMotion } from '@/ui/motion/motion'
import { staggerDelay } from '@/ui/motion/motionRules'
import { Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'
import { panelRow, panelText } from '../panelSides'
import { DiscoverCard } from './DiscoverCard'
import { useFoundServers, useJoining } from './useDiscovery'

/** The cards that come in one after the other; those below are simply there. */
const STAGGERED = 6

function cardIn(place: number) {
  const delay = staggerDelay(place, 40, 0, STAGGERED)
  const length = delay + duration.short
  const run = {
    duration: length,
    easing: (t: number) => {
      'worklet'
      const part = Math.max(0, (t * length - delay) / duration.short)
      return 1 - (1 - part) ** 5
    },
  }
  return entering({ opacity: { from: 0, to: 1, run }, y: { from: 18, to: 0, run } })
}
const CARDS_IN = Array.from({ length: STAGGERED }, (_, place) => cardIn(place))

interface DiscoverSheetProps {
  visible: boolean
  onClose: () => void
  onOpen: (server: FoundServer) => void
}

/** The public servers that anybody may join. */
export function DiscoverSheet({ visible, onClose, onOpen }: DiscoverSheetProps) {
  const [query, setQuery] = useState('')
  const found = useFoundServers(visible, query)
  const { joining, join, forget } = useJoining(visible, onOpen)
  return (
    <SlidePanel
      visible={visible}
      onClose={onClose}
      onClosed={() => {
        setQuery('')
        found.forget()
        forget()
      }}
      full
      keyboardAvoiding
      header={<Header onClose={onClose} />}
    >
      <View style={styles.search}>
        <SearchField
          value={query}
          onChangeText={(text) => setQuery(clip(text, SERVER_QUERY_MAX))}
          placeholder={t('discover.search')}
        />
      </View>
      <Results
        results={found.results}
        onRetry={found.retry}
        renderItem={({ item: server, index }) => (
          <CardPlace place={index}>
            <DiscoverCard
              server={server}
              busy={joining.id === server.id}
              joined={joining.id === server.id && joining.isDone}
              disabled={joining.id !== null && joining.id !== server.id}
              error={joining.errors[server.id]}
              onJoin={() => void join(server)}
              onOpen={() => onOpen(server)}
            />
          </CardPlace>
        )}
      />
    </SlidePanel>
  )
}

function Header({ onClose }: { onClose: () => void }) {
  return (
    <View style={[styles.header, { flexDirection: panelRow() }]}>
      <View style={styles.titles}>
        <OneLine accessibilityRole="header" style={[styles.title, panelText()]}>
          {t('discover.title')}
        </OneLine>
        <OneLine style={[styles.subtitle, panelText()]}>{t('discover.subtitle')}</OneLine>
      </View>
      <IconButton
        icon="close"
        label={t('common.close')}
        size={19}
        color={colors.textSecondary}
        onPress={onClose}
        style={styles.close}
      />
    </View>
  )
}

function CardPlace({ place, children }: { place: number; children: ReactNode }) {
  const moves = !useReduceMotion()
  return <Moving entering={moves ? CARDS_IN[place] : undefined}>{children}</Moving>
}

interface ResultsProps {
  results: FoundServer[] | 'failed' | null
  onRetry: () => void
  renderItem: ListRenderItem<FoundServer>
}

function Results({ results, onRetry, renderItem }: ResultsProps) {
  const { bottom } = useSafeAreaInsets()
  if (results === null) {
    return (
      <View style={styles.message}>
        <ActivityIndicator color={colors.accent} />
        <AppText style={styles.messageText}>{t('common.loading')}</AppText>
      </View>
    )
  }
  if (results === 'failed') {
    return (
      <Moving key="failed" entering={swapIn}>
        <LoadFailed text={t('srv.loadFailed')} onRetry={onRetry} style={styles.failed} />
      </Moving>
    )
  }
  if (!results.length) {
    return (
      <Moving key="empty" entering={swapIn} style={styles.message}>
        <AppText style={styles.messageText}>{t('discover.empty')}</AppText>
      </Moving>
    )
  }
  return (
    <FlatList
      data={results}
      keyExtractor={({ id }) => String(id)}
      renderItem={renderItem}
      // They stay: else they would come in anew when the list scrolls back.
      initialNumToRender={STAGGERED}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      style={styles.list}
      contentContainerStyle={[styles.cards, { paddingBottom: bottom + 12 }]}
    />
  )
}

const styles = StyleSheet.create({
  header: { alignItems: 'center', gap: 12, paddingHorizontal: 16, paddingTop: 4 },
  titles: { flex: 1, minWidth: 0 },
  title: { ...textStyles.title, color: colors.textHeading },
  subtitle: { ...textStyles.note, color: colors.textMuted },
  close: {
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: colors.bgTertiary,
  },
  search: { flexDirection: 'row', paddingHorizontal: 16, paddingTop: 12, paddingBottom: 12 },
  list: { flex: 1 },
  cards: { gap: 12, paddingHorizontal: 16 },
  message: { flex: 1, alignItems: 'center', gap: 14, paddingTop: 64, paddingHorizontal: 32 },
  messageText: { ...textStyles.body, color: colors.textMuted, textAlign: 'center' },
  failed: { paddingTop: 64 },
})
