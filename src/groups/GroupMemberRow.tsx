import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { PersonButton } from '@/avatars/PersonButton'
import { useName } from '@/core/displayNames'
import type { ChatMember } from '@/core/protocol'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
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
        <IconButton
          icon="user-minus"
          label={t('info.removeMember')}
          size={18}
          color={colors.textMuted}
          onPress={remove}
          style={styles.remove}
        />
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: 62, paddingRight: 12 },
  remove: { width: 36, height: 36 },
})
