import { useShallow } from 'zustand/react/shallow'
import { useChat } from '@/messaging/chats/chatStore'
import { colors } from '@/ui/theme'
import { useAsTimePasses } from '@/ui/useAsTimePasses'
import { type ChatStatus, chatStatus } from './chatStatusRules'
import { StatusLine } from './StatusLine'
import type { ChatFacts } from './useChatFacts'

const LIVELY: Partial<Record<ChatStatus['kind'], string>> = {
  typing: colors.accent,
  online: colors.accent,
  busy: colors.busy,
}

/** Who types, who is there, how many they are. */
export function ChatStatusLine({ chat }: { chat: ChatFacts }) {
  // Their names stand in the order of their ids.
  const typists = useChat(useShallow((state) => Object.values(state.typing[chat.id] ?? {})))
  const text = useAsTimePasses(() => chatStatus(chat, typists)?.text ?? '')
  const kind = chatStatus(chat, typists)?.kind
  return <StatusLine kind={kind ?? ''} text={text} color={kind && LIVELY[kind]} />
}
