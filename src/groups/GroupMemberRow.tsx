import { memo } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { useName } from '@/core/displayNames'
import type { ChatMember } from '@/core/protocol'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { threshold } from '@/ui/motionRules'
import { PressScale } from '@/ui/PressScale'
import { onRightClick } from '@/ui/rightClick'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { colors } from '@/ui/theme'
import { infoColors } from './infoColors'

interface GroupMemberRowProps {
  member: ChatMember
  isMe: boolean
  onOpen: (userId: number) => void
  /** For the owner, who may put others out. */
  onRemove?: (member: ChatMember) => void
}

const ROLE_MARKS = {
  owner: <Icon name="crown" size={15} color={infoColors.owner} />,
  admin: <Icon name="shield" size={15} color={colors.accent} />,
  member: null,
}

export const GroupMemberRow = memo(function GroupMemberRow({
  member,
  isMe,
  onOpen,
  onRemove,
}: GroupMemberRowProps) {
  const { id, username, displayName, avatar, isOnline, status, role } = member
  const name = useName(id, displayName || username)
  const remove = onRemove && !isMe ? () => onRemove(member) : undefined
  const holdToRemove =
    remove &&
    (() => {
      haptic('longPress')
      remove()
    })
  return (
    <View testID="group-member" style={styles.row} {...(remove && onRightClick(remove))}>
      <Pressable
        disabled={isMe}
        accessibilityRole={isMe ? undefined : 'button'}
        onPress={() => onOpen(id)}
        delayLongPress={threshold.longPressMs}
        onLongPress={holdToRemove}
        android_ripple={ROW_RIPPLE}
        style={({ pressed }) => [styles.person, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
      >
        <PersonLine
          avatar={
            <Avatar
              name={name}
              id={id}
              userId={id}
              uri={avatar}
              online={isOnline}
              status={status}
              dotBorder={colors.bgPrimary}
            />
          }
          name={isMe ? t('common.you') : name}
          mark={ROLE_MARKS[role]}
          about={`@${username}`}
        />
      </Pressable>
      {remove && (
        <PressScale
          scaleTo={0.85}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={t('info.removeMember')}
          onPress={remove}
          style={styles.remove}
        >
          <Icon name="user-minus" size={18} color={colors.textMuted} />
        </PressScale>
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: 62, paddingRight: 12 },
  person: {
    flex: 1,
    minWidth: 0,
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 8,
    paddingHorizontal: 8,
    borderRadius: 12,
    userSelect: 'none',
  },
  remove: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
})
