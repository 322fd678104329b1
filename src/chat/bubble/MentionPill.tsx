import { Text } from 'react-native'
import { openChatProfile } from '@/chat/openPerson'
import { privateChatWith } from '@/chat/privateChatRules'
import { useName } from '@/core/displayNames'
import type { Mention } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { useChat } from '@/messaging/chats/chatStore'
import { mentionLabel, mentionPillColors } from '@/messaging/messages/mentionRules'
import { colors, fonts } from '@/ui/theme'

interface MentionPillProps {
  mention: Mention
  /** Its text in the message, with the "@". */
  raw: string
  isOwn: boolean
  myId?: number | null
  /** A tap may open the person. */
  live: boolean
}

/** Someone who is mentioned, as part of a line of text. */
export function MentionPill(props: MentionPillProps) {
  const { mention, raw, isOwn } = props
  if (mention.u != null) return <PersonPill {...props} userId={Number(mention.u)} />
  return <Pill mention={mention} isOwn={isOwn} label={mentionLabel(mention) || raw} />
}

function PersonPill({ mention, raw, isOwn, myId, live, userId }: MentionPillProps & { userId: number }) {
  const name = useName(userId, mention.n || raw.replace(/^@/, ''))
  const chatId = useChat(({ conversations }) =>
    live && userId !== myId ? privateChatWith(conversations, userId) : undefined,
  )
  return (
    <Pill
      mention={mention}
      isOwn={isOwn}
      label={mentionLabel(mention, () => name) || raw}
      onPress={chatId === undefined ? undefined : () => openChatProfile(chatId)}
    />
  )
}

interface PillProps extends Pick<MentionPillProps, 'mention' | 'isOwn'> {
  label: string
  onPress?: () => void
}

function Pill({ mention, isOwn, label, onPress }: PillProps) {
  const look = mentionPillColors(mention, isOwn, colors.accent)
  return (
    <Text
      style={[{ fontFamily: fonts.semibold, borderRadius: 4 }, look]}
      onPress={onPress}
      suppressHighlighting={!onPress}
      accessibilityRole={onPress && 'link'}
    >
      {isolate(label)}
    </Text>
  )
}
