import { StyleSheet } from 'react-native'
import { useShallow } from 'zustand/react/shallow'
import { langDir } from '@/i18n/direction'
import { useChat } from '@/messaging/chats/chatStore'
import { swapIn, swapOut } from '@/ui/chatAnim'
import { MotionScope, Moving } from '@/ui/Moving'
import { OneLine } from '@/ui/OneLine'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { type ChatStatus, chatStatus } from './chatStatusRules'
import { TypingDots } from './TypingDots'
import type { ChatFacts } from './useChatFacts'

export const STATUS_HEIGHT = 18

const LIVELY: Partial<Record<ChatStatus['kind'], string>> = {
  typing: colors.accent,
  online: colors.accent,
  busy: colors.busy,
}

/** Who types, who is there, how many they are. */
export function ChatStatusLine({ chat }: { chat: ChatFacts }) {
  // Their names stand in the order of their ids.
  const typists = useChat(useShallow((state) => Object.values(state.typing[chat.id] ?? {})))
  const status = chatStatus(chat, typists)
  const color = (status && LIVELY[status.kind]) ?? colors.textMuted
  return (
    <MotionScope>
      {status && (
        <Moving key={status.kind} entering={swapIn} exiting={swapOut} style={styles.line}>
          {status.kind === 'typing' && <TypingDots color={color} />}
          <OneLine style={[styles.text, textAt('left', langDir()), { color }]}>{status.text}</OneLine>
        </Moving>
      )}
    </MotionScope>
  )
}

const styles = StyleSheet.create({
  line: { height: STATUS_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: {
    flexShrink: 1,
    fontFamily: fonts.regular,
    fontSize: 12,
    lineHeight: STATUS_HEIGHT,
  },
})
