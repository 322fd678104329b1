import { StyleSheet, Text, View } from 'react-native'
import { t, tp } from '@/i18n/text'
import { badgeNum, chatRowBadge, showMentionMark } from '@/messaging/badgeRules'
import type { Conversation } from '@/messaging/messages/records'
import { badgeStyles } from '@/ui/badgeStyles'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { LateBadge } from './LateBadge'

/** What waits in a chat: mentions, unread messages, or a mark set by hand. */
export function RowBadges({ conv }: { conv: Conversation }) {
  const badge = chatRowBadge(conv)
  const isGrey = badge?.kind === 'count' && badge.muted
  return (
    <>
      <LateBadge visible={showMentionMark(conv)} value={null}>
        <View style={[badgeStyles.pill, styles.mention]} role="img" aria-label={t('chat.mentionTitle')}>
          <Icon name="at" size={12} color={colors.unreadText} strokeWidth={2.5} />
        </View>
      </LateBadge>
      <LateBadge visible={badge?.kind === 'count'} value={conv.unreadCount}>
        <View style={[badgeStyles.pill, isGrey && styles.muted]}>
          <Text
            allowFontScaling={false}
            aria-label={tp('srv.newMessages', conv.unreadCount)}
            style={[badgeStyles.count, styles.count]}
          >
            {badgeNum(conv.unreadCount)}
          </Text>
        </View>
      </LateBadge>
      <LateBadge visible={badge?.kind === 'dot'} value={null}>
        <View style={styles.dot} />
      </LateBadge>
    </>
  )
}

const styles = StyleSheet.create({
  mention: { paddingHorizontal: 3 },
  muted: { backgroundColor: colors.textMuted },
  count: { fontSize: 10, marginTop: 3 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.accent },
})
