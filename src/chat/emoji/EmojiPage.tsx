import { memo, useCallback, useMemo, useState } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { t, type TextKey } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/motion/PressScale'
import { everyTap } from '@/ui/quickTaps'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { EmojiGrid } from './EmojiGrid'
import { PANEL_MOST_WIDTH, panelColumns } from './emojiPanelRules'
import { EMOJI_GROUPS, type EmojiGroupKey } from './emojiTable'
import { useRecentEmoji } from './recentEmoji'
import { useHoldRepeat } from './useHoldRepeat'

type Tab = 'recent' | EmojiGroupKey

const TABS: readonly { key: Tab; icon: IconName; text: TextKey }[] = [
  { key: 'recent', icon: 'clock', text: 'chat.emojiRecent' },
  { key: 'smileys', icon: 'smile', text: 'chat.emojiSmileys' },
  { key: 'animals', icon: 'paw', text: 'chat.emojiAnimals' },
  { key: 'food', icon: 'apple', text: 'chat.emojiFood' },
  { key: 'activities', icon: 'trophy', text: 'chat.emojiActivities' },
  { key: 'travel', icon: 'car', text: 'chat.emojiTravel' },
  { key: 'objects', icon: 'bulb', text: 'chat.emojiObjects' },
  { key: 'symbols', icon: 'heart', text: 'chat.emojiSymbols' },
  { key: 'flags', icon: 'flag', text: 'chat.emojiFlags' },
]

interface EmojiPageProps {
  onPick: (emoji: string) => void
  onBackspace: () => void
}

/** All emoji by group, and the delete key that a keyboard would have. */
export const EmojiPage = memo(function EmojiPage({ onPick, onBackspace }: EmojiPageProps) {
  const width = Math.min(useWindowDimensions().width, PANEL_MOST_WIDTH)
  // As it was when the tab was opened: a grid that reorders itself makes fingers miss.
  const [recent, setRecent] = useState(() => useRecentEmoji.getState().list)
  const [tab, setTab] = useState<Tab>(recent.length > 0 ? 'recent' : 'smileys')
  const open = useCallback((chosen: Tab) => {
    if (chosen === 'recent') setRecent(useRecentEmoji.getState().list)
    setTab(chosen)
  }, [])

  const columns = panelColumns(width)
  const entries = useMemo(
    () => (tab === 'recent' ? recent : (EMOJI_GROUPS.find(({ key }) => key === tab)?.list ?? [])),
    [tab, recent],
  )
  return (
    <View style={styles.page} {...everyTap}>
      <View accessibilityRole="tablist" style={[styles.tabs, { width }]}>
        {TABS.map(({ key, icon, text }) => (
          <GroupTab key={key} tab={key} icon={icon} label={t(text)} selected={key === tab} onOpen={open} />
        ))}
        <DeleteKey onDelete={onBackspace} />
      </View>
      {entries.length > 0 ? (
        <EmojiGrid
          key={`${tab} ${columns}`}
          entries={entries}
          width={width}
          columns={columns}
          onPick={onPick}
        />
      ) : (
        <View style={styles.none}>
          <AppText style={styles.noneText}>{t('chat.emojiNoRecent')}</AppText>
        </View>
      )}
    </View>
  )
})

interface GroupTabProps {
  tab: Tab
  icon: IconName
  label: string
  selected: boolean
  onOpen: (tab: Tab) => void
}

const GroupTab = memo(function GroupTab({ tab, icon, label, selected, onOpen }: GroupTabProps) {
  return (
    <PressScale
      scaleTo={0.88}
      role="tab"
      aria-label={label}
      aria-selected={selected}
      onPress={() => onOpen(tab)}
      style={styles.tab}
    >
      <View style={[styles.tabSpot, selected && styles.selected]}>
        <Icon name={icon} size={18} color={selected ? colors.accent : colors.textMuted} />
      </View>
    </PressScale>
  )
})

function DeleteKey({ onDelete }: { onDelete: () => void }) {
  const hold = useHoldRepeat(onDelete)
  return (
    <PressScale
      scaleTo={0.88}
      accessibilityRole="button"
      accessibilityLabel={t('chat.emojiBackspace')}
      longPressHaptic={null}
      onPress={onDelete}
      {...hold}
      style={styles.tab}
    >
      <View style={styles.tabSpot}>
        <Icon name="backspace" size={19} color={colors.textSecondary} />
      </View>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  tabs: { flexDirection: 'row', alignSelf: 'center', height: 42, paddingHorizontal: 4 },
  // The panel would cut off a focus ring around it.
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
  tabSpot: { width: 32, height: 32, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  selected: { backgroundColor: colors.accentSoft },
  none: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  noneText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textMuted, textAlign: 'center' },
})
