import { Pressable, StyleSheet, Text, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { localDigits, t, type TextKey } from '@/i18n/text'
import { badgeStyles } from '@/ui/badgeStyles'
import { PopBadge } from '@/ui/motion/PopBadge'
import { useSelector } from '@/ui/motion/useSelector'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import type { FriendTab } from './friendListRules'

const TABS = [
  { tab: 'online', text: 'status.online' },
  { tab: 'all', text: 'friends.tabAll' },
  { tab: 'pending', text: 'friends.pending' },
] as const satisfies { tab: FriendTab; text: TextKey }[]

interface FriendTabsProps {
  tab: FriendTab
  /** How many requests wait for an answer. */
  waiting: number
  onChoose: (tab: FriendTab) => void
}

export function FriendTabs({ tab, waiting, onChoose }: FriendTabsProps) {
  const pill = useSelector(tab)
  return (
    <View role="tablist" style={styles.strip}>
      <Animated.View key={pill.key} style={[styles.pill, pill.style]} pointerEvents="none" />
      {TABS.map((one) => (
        <Pressable
          key={one.tab}
          role="tab"
          aria-selected={one.tab === tab}
          onPress={() => onChoose(one.tab)}
          onLayout={pill.onLayoutFor(one.tab)}
          style={styles.tab}
        >
          <AppText
            numberOfLines={1}
            maxFontSizeMultiplier={1.15}
            style={[styles.label, one.tab === tab && styles.chosen]}
          >
            {t(one.text)}
          </AppText>
          {one.tab === 'pending' && (
            <PopBadge visible={waiting > 0} value={waiting} style={badgeStyles.pill}>
              <Text allowFontScaling={false} style={badgeStyles.count}>
                {localDigits(waiting)}
              </Text>
            </PopBadge>
          )}
        </Pressable>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    height: 40,
    marginHorizontal: 14,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  pill: {
    position: 'absolute',
    left: 0,
    top: 3,
    bottom: 3,
    borderRadius: 10,
    backgroundColor: colors.bgTertiary,
  },
  tab: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  label: { ...textStyles.note, fontFamily: fonts.medium, flexShrink: 1, color: colors.textSecondary },
  chosen: { color: colors.textHeading, fontFamily: fonts.semibold },
})
