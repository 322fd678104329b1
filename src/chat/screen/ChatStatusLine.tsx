import { useShallow } from 'zustand/react/shallow'
import { serviceNow } from '@/core/serviceTime'
import { useChat } from '@/messaging/chats/chatStore'
import { colors } from '@/ui/theme'
import { useNow } from '@/ui/useNow'
import { type ChatStatus, chatStatus } from './chatStatusRules'
import { StatusLine } from './StatusLine'
import type { ChatFacts } from './useChatFacts'

const MINUTE = 60_000

const LIVELY: Partial<Record<ChatStatus['kind'], string>> = {
  typing: colors.accent,
  online: colors.accent,
  busy: colors.busy,
}

/** Who types, who is there, how many they are. */
export function ChatStatusLine({ chat }: { chat: ChatFacts }) {
  // Their names stand in the order of their ids.
  const typists = useChat(useShallow((state) => Object.values(state.typing[chat.id] ?? {})))
  const status = chatStatus(chat, typists, useNow(serviceNow, MINUTE))
  return (
    <StatusLine
      kind={status?.kind ?? ''}
      text={status?.text ?? ''}
      color={status ? LIVELY[status.kind] : undefined}
    />
  )
}
