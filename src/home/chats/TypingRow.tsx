import type { ComponentProps } from 'react'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { typingLabel } from '@/messaging/messages/systemEventText'
import { ConversationRow } from './ConversationRow'

/** Watches who types in one chat, so that the others are not drawn for it. */
export function TypingRow(props: Omit<ComponentProps<typeof ConversationRow>, 'typing'>) {
  const { id, type } = props.conv
  const typing = useChat((state) => {
    const names = Object.values(state.typing[id] ?? {})
    if (names.length === 0) return ''
    return type === 'group' ? typingLabel(names) : t('chat.typing')
  })
  return <ConversationRow {...props} typing={typing} />
}
