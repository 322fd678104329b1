import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useName } from '@/core/displayNames'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'

/** What a chat's screen says and asks of its conversation; a new message changes none of it. */
export interface ChatFacts {
  id: number
  /** The conversation's row is there. */
  known: boolean
  isGroup: boolean
  isSaved: boolean
  /** The chat of the service itself: nobody can write there. */
  readOnly: boolean
  /** As the row or the opener calls it. */
  name: string
  avatar: string | null
  memberCount: number
  other: Conversation['otherUser']
  /** As the user knows it. */
  title: string
}

export function useChatFacts(id: number, givenName: string): ChatFacts {
  const facts = useChat(
    useShallow(({ conversations }) => {
      const row = conversations.find((conversation) => conversation.id === id)
      const isGroup = row?.type === 'group'
      const isSaved = row?.isSaved ?? false
      return {
        id,
        known: row !== undefined,
        isGroup,
        isSaved,
        readOnly: !!(row?.isService || row?.otherUser?.isSystem),
        name: row?.name || givenName,
        avatar: row?.avatar ?? null,
        memberCount: row?.memberCount ?? 0,
        other: isGroup || isSaved ? null : (row?.otherUser ?? null),
      }
    }),
  )
  const shown = useName(facts.other?.id, facts.name)
  const title = facts.isSaved ? t('chats.saved') : shown
  return useMemo(() => ({ ...facts, title }), [facts, title])
}

/** As a call knows the chat. */
export const callConversation = ({ id, isGroup, title }: ChatFacts) =>
  ({ id, type: isGroup ? 'group' : 'private', name: title }) as const
