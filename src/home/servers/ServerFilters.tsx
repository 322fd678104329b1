import { StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { IdleVoiceTop } from '@/call-ui/IdleVoiceControls'
import { Connection } from '@/home/Connection'
import { home } from '@/home/homeColors'
import { panelRow, panelText } from '@/home/panelSides'
import { localDigits, t, tp } from '@/i18n/text'
import { SearchField } from '@/ui/fields/SearchField'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { PressScale } from '@/ui/motion/PressScale'
import { useSelector } from '@/ui/motion/useSelector'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, ofSize, textStyles, whiteA } from '@/ui/theme'
import { type FilterCounts, filterLabel, FILTERS, type ServerFilter } from './serverFilterRules'

const COMPACT_BELOW = 360
export const SERVER_QUERY_MAX = 60

interface ServerFiltersProps {
  /** All of them, whatever the filter. */
  serverCount: number
  query: string
  onQuery: (query: string) => void
  filter: ServerFilter
  onFilter: (filter: ServerFilter) => void
  counts: FilterCounts
  connected: boolean
  /** The pane has been in front. */
  wasSeen: boolean
  onAdd: () => void
}

/** Stands above the list of servers. */
export function ServerFilters(props: ServerFiltersProps) {
  const { serverCount, query, onQuery, connected, wasSeen, onAdd } = props
  const row = { flexDirection: panelRow() } as const
  return (
    <View style={styles.header}>
      <View style={[styles.titleRow, row]}>
        <View style={styles.titles}>
          <OneLine accessibilityRole="header" style={[styles.title, panelText()]}>
            {t('srv.serversTitle')}
          </OneLine>
          <OneLine style={[styles.count, panelText()]}>{tp('srv.yourServersCount', serverCount)}</OneLine>
        </View>
        <IdleVoiceTop />
        <IconButton
          icon="plus"
          label={t('srv.createOrJoin')}
          size={20}
          color={colors.textPrimary}
          onPress={onAdd}
          style={styles.add}
        />
      </View>
      <View style={styles.search}>
        <SearchField
          value={query}
          onChangeText={onQuery}
          placeholder={t('srv.searchServers')}
          maxLength={SERVER_QUERY_MAX}
        />
      </View>
      <FilterTabs {...props} />
      <View style={[styles.section, row]}>
        <OneLine style={[styles.sectionText, panelText()]}>{t('srv.yourServers')}</OneLine>
        <Connection live={connected} wasSeen={wasSeen} />
      </View>
    </View>
  )
}

type FilterTabsProps = Pick<ServerFiltersProps, 'filter' | 'onFilter' | 'counts'>

function FilterTabs({ filter, onFilter, counts }: FilterTabsProps) {
  const compact = useWindowDimensions().width < COMPACT_BELOW
  const plate = useSelector(filter)
  const choose = (one: ServerFilter) => {
    if (one !== filter) haptic('select')
    onFilter(one)
  }
  return (
    <View role="tablist" aria-label={t('srv.filters')} style={[styles.tabs, { flexDirection: panelRow() }]}>
      <Animated.View key={plate.key} style={[styles.plate, plate.style]} pointerEvents="none" />
      {FILTERS.map((one) => (
        <PressScale
          key={one}
          role="tab"
          aria-selected={one === filter}
          onPress={() => choose(one)}
          onLayout={plate.onLayoutFor(one)}
          style={[styles.tab, { flexDirection: panelRow() }, compact && styles.compactTab]}
        >
          <TabFace filter={one} chosen={one === filter} count={counts[one]} compact={compact} />
        </PressScale>
      ))}
    </View>
  )
}

interface TabFaceProps {
  filter: ServerFilter
  chosen: boolean
  count: number
  compact: boolean
}

function TabFace({ filter, chosen, count, compact }: TabFaceProps) {
  const color = chosen ? colors.textHeading : colors.textSecondary
  const counted = filter === 'voice' || filter === 'unread'
  return (
    <>
      {filter === 'favorites' && !compact && <Icon name="star" size={11} color={color} filled={chosen} />}
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        style={[styles.label, { color }, compact && styles.compactLabel]}
      >
        {filterLabel(filter)}
      </Text>
      {counted && count > 0 && (
        <View style={[styles.bubble, chosen && { backgroundColor: home.ink }]}>
          <Text allowFontScaling={false} style={[styles.bubbleText, chosen && { color: home.inkDark }]}>
            {localDigits(count)}
          </Text>
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  header: { paddingTop: 10, paddingHorizontal: 14 },
  titleRow: { alignItems: 'center', gap: 10 },
  titles: { flex: 1, minWidth: 0 },
  title: { ...textStyles.display, color: colors.textHeading },
  count: { ...textStyles.note, color: colors.textMuted },
  add: {
    width: 38,
    height: 38,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  search: { flexDirection: 'row', marginTop: 10 },
  tabs: {
    gap: 2,
    height: 38,
    marginTop: 10,
    padding: 3,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  plate: { position: 'absolute', left: 0, top: 3, height: 32, borderRadius: 9, backgroundColor: whiteA(0.1) },
  tab: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 6,
    borderRadius: 9,
  },
  compactTab: { paddingHorizontal: 4 },
  label: { fontFamily: fonts.semibold, ...ofSize(11.5), flexShrink: 1 },
  compactLabel: { fontSize: 11 },
  bubble: {
    minWidth: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 8,
    backgroundColor: whiteA(0.1),
  },
  bubbleText: { fontFamily: fonts.bold, ...ofSize(9.5), color: colors.textSecondary, marginTop: 2 },
  section: { alignItems: 'center', marginTop: 14, marginBottom: 4 },
  sectionText: { ...textStyles.hint, fontFamily: fonts.semibold, flex: 1, color: colors.textMuted },
})
