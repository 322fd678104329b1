import { memo } from 'react'
import { StyleSheet } from 'react-native'
import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { writtenDir } from '@/i18n/direction'
import type { Conversation } from '@/messaging/messages/records'
import { SelectCheck } from '@/ui/fields/SelectCheck'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { forwardTitle } from './forwardRules'

interface ChatPickProps {
  conv: Conversation
  on: boolean
  onToggle: (id: number) => void
}

export const ChatPick = memo(function ChatPick({ conv, on, onToggle }: ChatPickProps) {
  const { id, type, isSaved, avatar, otherUser } = conv
  const title = forwardTitle(conv)
  return (
    <PressRow
      testID="chat-pick"
      role="checkbox"
      aria-checked={on}
      onPress={() => onToggle(id)}
      style={styles.row}
    >
      {isSaved ? (
        <SavedAvatar />
      ) : (
        <Avatar name={title} id={type === 'group' ? id : otherUser?.id} uri={avatar} />
      )}
      <OneLine style={[styles.title, textAt('left', writtenDir(title))]}>{title}</OneLine>
      <SelectCheck on={on} />
    </PressRow>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: 62, paddingHorizontal: 16 },
  title: { ...textStyles.label, flex: 1, minWidth: 0, color: colors.textPrimary },
})
