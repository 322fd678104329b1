import { Pressable, StyleSheet, View } from 'react-native'
import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { writtenDir } from '@/i18n/direction'
import { SavedName } from '@/messaging/people/SavedName'
import { useOpenScreen } from '@/ui/openGates'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { VerifiedBadge } from '@/ui/VerifiedBadge'
import { ChatStatusLine } from './ChatStatusLine'
import { STATUS_HEIGHT } from './StatusLine'
import type { ChatFacts } from './useChatFacts'

/** Who the chat is with; leads to its details. */
export function ChatTitle({ chat }: { chat: ChatFacts }) {
  const { id, title, isGroup, isSaved, readOnly, other, avatar, name } = chat
  const openScreen = useOpenScreen()
  const hasDetails = !isSaved && !readOnly
  const openDetails = () => {
    openScreen({ pathname: '/chat-info/[id]', params: { id } })
  }
  const titleStyle = [styles.title, textAt('left', writtenDir(title))]
  return (
    <Pressable
      testID="chat-title"
      accessibilityRole={hasDetails ? 'button' : undefined}
      disabled={!hasDetails}
      onPress={openDetails}
      style={({ pressed }) => [styles.area, pressed && styles.pressed]}
    >
      {isSaved ? (
        <SavedAvatar size="sm" />
      ) : (
        <Avatar
          size="sm"
          name={title}
          id={isGroup ? id : other?.id}
          userId={other?.id}
          uri={avatar}
          online={readOnly ? undefined : other?.isOnline}
          status={other?.status}
          dotBorder={colors.bgSecondary}
        />
      )}
      <View style={styles.words}>
        <View style={styles.titleLine}>
          {other ? (
            <SavedName userId={other.id} fallback={name} own style={titleStyle} />
          ) : (
            <OneLine style={titleStyle}>{title}</OneLine>
          )}
          {other?.isVerified && <VerifiedBadge size={15} />}
        </View>
        <ChatStatusLine chat={chat} />
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 10 },
  pressed: { opacity: 0.7 },
  words: { flex: 1, minWidth: 0 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: {
    ...textStyles.label,
    fontFamily: fonts.semibold,
    lineHeight: 40 - STATUS_HEIGHT,
    flexShrink: 1,
    color: colors.textHeading,
  },
})
