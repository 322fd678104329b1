import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { PersonButton } from '@/avatars/PersonButton'
import { useName } from '@/core/displayNames'
import type { ChatMember } from '@/core/protocol'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/PressScale'
import { onRightClick } from '@/ui/rightClick'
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
  const { id, username, displayName, role } = member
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
      <PersonButton
        person={member}
        name={name}
        title={isMe ? t('common.you') : undefined}
        mark={ROLE_MARKS[role]}
        about={`@${username}`}
        onPress={isMe ? undefined : () => onOpen(id)}
        onLongPress={holdToRemove}
      />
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
  remove: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
})
