import { memo } from 'react'
import { type GestureResponderEvent, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { Nameplate } from '@/avatars/Nameplate'
import { UserTags } from '@/chat/UserTags'
import type { ServerMember } from '@/core/protocol'
import { home } from '@/home/homeColors'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { memberName } from '@/messaging/channels/serverRecords'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { threshold } from '@/ui/motion/motionRules'
import { PressRow } from '@/ui/PressRow'
import { onRightClick } from '@/ui/rightClick'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

export const MEMBER_ROW_HEIGHT = 62

interface MemberRowProps {
  member: ServerMember
  isMe: boolean
  isOwner: boolean
  /** Missing when there is nothing that the user may do to them. `felt`: by holding the row. */
  onMenu?: (member: ServerMember, event: GestureResponderEvent, felt: boolean) => void
}

export const MemberRow = memo(function MemberRow({ member, isMe, isOwner, onMenu }: MemberRowProps) {
  const { userId, username, avatar, isOnline, isBot } = member
  const shown = memberName(member)
  const name = isMe ? t('common.you') : shown
  const openMenu = onMenu && ((event: GestureResponderEvent) => onMenu(member, event, true))
  const about = isOwner ? t('srv.manage.owner') : isBot ? t('srv.manage.bot') : `@${username}`
  return (
    <View style={styles.place} {...(openMenu && onRightClick(openMenu))}>
      <Nameplate userId={userId} fade={colors.bgPrimary} />
      <PressRow
        testID="member-row"
        disabled={!openMenu}
        // A key has the button at its end.
        tabIndex={-1}
        delayLongPress={threshold.longPressMs}
        onLongPress={openMenu}
        style={styles.row}
      >
        <Avatar
          name={shown}
          id={userId}
          userId={userId}
          uri={avatar}
          online={isOnline}
          dotBorder={colors.bgPrimary}
        />
        <View style={styles.words}>
          <View style={styles.line}>
            <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
            {isOwner && <Icon name="crown" size={15} color={home.gold} />}
            <UserTags userId={userId} />
          </View>
          <OneLine style={[styles.about, textAt('left', isOwner || isBot ? langDir() : 'ltr')]}>
            {about}
          </OneLine>
        </View>
        {onMenu && (
          <IconButton
            icon="more"
            label={t('group.more')}
            size={19}
            color={colors.textMuted}
            hitSlop={4}
            onPress={(event) => onMenu(member, event, false)}
            style={styles.more}
          />
        )}
      </PressRow>
    </View>
  )
})

const styles = StyleSheet.create({
  place: { height: MEMBER_ROW_HEIGHT, marginHorizontal: 8 },
  row: {
    height: MEMBER_ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 8,
    paddingRight: 2,
    borderRadius: 12,
    userSelect: 'none',
  },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  about: { ...textStyles.note, color: colors.textMuted },
  more: { width: 40, height: 44 },
})
