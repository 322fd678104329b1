import { StyleSheet, Text } from 'react-native'
import Animated, { LayoutAnimationConfig } from 'react-native-reanimated'
import { useShallow } from 'zustand/react/shallow'
import { dirStyle, langDir } from '@/i18n/direction'
import { formatLastSeen } from '@/i18n/format'
import { t, tp } from '@/i18n/text'
import { typingLabel } from '@/messaging/noticeTexts'
import { useChat } from '@/messaging/chatStore'
import { swapIn, swapOut } from '@/ui/chatAnim'
import { colors, fonts } from '@/ui/theme'
import { TypingDots } from './TypingDots'
import type { ChatFacts } from './useChatFacts'

interface Status {
  kind: string
  text: string
  color?: string
}

function statusOf(chat: ChatFacts, typists: readonly string[]): Status | null {
  const { isGroup, isSaved, readOnly, memberCount, other } = chat
  if (readOnly) return { kind: 'official', text: t('chat.tavikOfficial') }
  if (typists.length > 0) {
    return { kind: 'typing', text: isGroup ? typingLabel(typists) : t('chat.typing'), color: colors.accent }
  }
  if (isSaved) return { kind: 'saved', text: t('chat.savedHint') }
  if (isGroup) return { kind: 'members', text: tp('chat.memberCount', memberCount) }
  if (!other) return null
  if (other.isOnline) {
    return other.status === 'busy'
      ? { kind: 'busy', text: t('chat.busy'), color: colors.busy }
      : { kind: 'online', text: t('status.online'), color: colors.accent }
  }
  return { kind: 'away', text: t('chat.lastSeen', { when: formatLastSeen(other.lastSeen) }) }
}

/** The line under a chat's title: who types, who is there, how many they are. */
export function ChatStatus({ chat }: { chat: ChatFacts }) {
  // Their names stand in the order of their ids.
  const typists = useChat(useShallow((state) => Object.values(state.typing[chat.id] ?? {})))
  const status = statusOf(chat, typists)
  return (
    <LayoutAnimationConfig skipEntering>
      {status && (
        <Animated.View key={status.kind} entering={swapIn} exiting={swapOut} style={styles.line}>
          {status.kind === 'typing' && <TypingDots color={status.color} />}
          <Text
            numberOfLines={1}
            style={[styles.text, dirStyle(langDir()), status.color !== undefined && { color: status.color }]}
          >
            {status.text}
          </Text>
        </Animated.View>
      )}
    </LayoutAnimationConfig>
  )
}

export const STATUS_HEIGHT = 18

const styles = StyleSheet.create({
  line: { height: STATUS_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: {
    flexShrink: 1,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 12,
    lineHeight: STATUS_HEIGHT,
    textAlign: 'left',
  },
})
