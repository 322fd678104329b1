import { memo } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native'
import { useRedrawWhenMuteEnds } from '@/alerts/muteTimers'
import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { useName } from '@/core/displayNames'
import { RowBadges } from '@/home/RowBadges'
import { RowTime } from '@/home/RowTime'
import { useLateStart } from '@/home/useLateStart'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { shownRow } from '@/messaging/chats/chatRowRules'
import type { Conversation } from '@/messaging/messages/records'
import { isMuted } from '@/messaging/muteRules'
import { SavedName } from '@/messaging/people/SavedName'
import { Icon } from '@/ui/Icon'
import { threshold } from '@/ui/motion/motionRules'
import { onRightClick } from '@/ui/rightClick'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { Highlight } from '@/ui/text/Highlight'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { VerifiedBadge } from '@/ui/VerifiedBadge'
import { preview, previewDirection } from './previewRules'

interface ConversationRowProps {
  conv: Conversation
  /** Who types; '' for nobody. */
  typing: string
  /** A finger has come down. The chat is handed back, so that all rows can share their handlers. */
  onTouch: (conv: Conversation) => void
  onPress: (conv: Conversation) => void
  onLongPress: (event: GestureResponderEvent, conv: Conversation) => void
  selected?: boolean
}

export const ROW_HEIGHT = 68

/** A chat in the list. Drawn again only when something in it has changed. */
export const ConversationRow = memo(function ConversationRow(props: ConversationRowProps) {
  const { conv, typing, onTouch, onPress, onLongPress, selected = false } = props
  const other = conv.type === 'group' || conv.isSaved ? null : conv.otherUser
  const known = useName(other?.id, conv.name)
  const name = conv.isSaved ? t('chats.saved') : known
  useRedrawWhenMuteEnds(conv.mutedUntil)
  const highlight = useLateStart(selected)
  const openMenu = (event: GestureResponderEvent) => onLongPress(event, conv)
  const last = shownRow(conv)
  return (
    <View {...onRightClick(openMenu)}>
      <Pressable
        testID="chat-row"
        accessibilityRole="button"
        delayLongPress={threshold.longPressMs}
        onPressIn={() => onTouch(conv)}
        onPress={() => onPress(conv)}
        onLongPress={openMenu}
        android_ripple={ROW_RIPPLE}
        style={({ pressed }) => [
          styles.row,
          pressed && { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) },
        ]}
      >
        {highlight.built && (
          <Highlight on={highlight.on} color={colors.bgActive} radius={10} style={styles.highlight} />
        )}
        <RowAvatar conv={conv} other={other} name={name} />
        <View style={styles.words}>
          <View style={styles.line}>
            <RowName conv={conv} other={other} name={name} />
            {conv.isPinned && (
              <View style={styles.pin}>
                <Icon name="pin" size={13} color={colors.accent} />
              </View>
            )}
            {last.lastMessageTime && <RowTime time={last.lastMessageTime} />}
          </View>
          <View style={styles.line}>
            {typing ? (
              <OneLine style={[styles.text, styles.typing, textAt('left', langDir())]}>{typing}</OneLine>
            ) : (
              <RowPreview conv={last} />
            )}
            <RowBadges conv={conv} />
          </View>
        </View>
      </Pressable>
    </View>
  )
})

interface WhoProps {
  conv: Conversation
  /** Whom a private chat is with. */
  other: Conversation['otherUser']
  name: string
}

function RowAvatar({ conv, other, name }: WhoProps) {
  if (conv.isSaved) return <SavedAvatar />
  return (
    <Avatar
      name={name}
      uri={conv.avatar}
      id={conv.type === 'group' ? conv.id : other?.id}
      userId={other?.id}
      online={other?.isSystem ? undefined : other?.isOnline}
      status={other?.status}
      dotBorder={colors.bgSecondary}
    />
  )
}

function RowName({ conv, other, name }: WhoProps) {
  const style = [styles.name, textAt('left', writtenDir(name))]
  return (
    <View style={styles.nameArea}>
      {other ? (
        <SavedName userId={other.id} fallback={conv.name} own style={style} />
      ) : (
        <OneLine style={style}>{name}</OneLine>
      )}
      {other?.isVerified && <VerifiedBadge size={15} />}
      {isMuted(conv.mutedUntil) && (
        <View role="img" aria-label={t('chats.muted')}>
          <Icon name="bell-off" size={13} color={colors.textMuted} />
        </View>
      )}
    </View>
  )
}

function RowPreview({ conv }: { conv: Conversation }) {
  const { text, icon } = preview(conv)
  return (
    <View style={styles.preview}>
      {icon && <Icon name={icon} size={13} color={colors.textSecondary} />}
      <OneLine style={[styles.text, textAt('left', previewDirection(text))]}>{text}</OneLine>
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: ROW_HEIGHT,
    paddingVertical: 8,
    paddingHorizontal: 16,
    userSelect: 'none',
    // The focus ring; outside the row it would lie under the next ones.
    outlineOffset: -2,
    // Rows pass over one another.
    backgroundColor: colors.bgSecondary,
  },
  highlight: { marginHorizontal: 6, marginVertical: 2 },
  words: { flex: 1, minWidth: 0, gap: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  nameArea: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  pin: { transform: [{ rotate: '45deg' }] },
  preview: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: { ...textStyles.note, flexShrink: 1, color: colors.textSecondary },
  typing: { flexGrow: 1, color: colors.accent },
})
