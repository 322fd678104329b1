import { Pressable, StyleSheet, Text, View } from 'react-native'
import { replySnippet } from '@/chat/texts/replySnippet'
import { useName } from '@/core/displayNames'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t, tDynamic } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { accentA, colors, fonts, whiteA } from '@/ui/theme'
import type { TextSizes } from './chatSized'

interface QuoteProps {
  replied: Message
  isOwn: boolean
  sizes: TextSizes
  onJumpTo?: (messageId: number) => void
}

export function BubbleQuote({ replied, isOwn, sizes, onJumpTo }: QuoteProps) {
  const name = useName(replied.senderId, replied.senderName)
  const snippet = replySnippet(replied)
  const style = [styles.quote, isOwn ? styles.ownQuote : styles.otherQuote]
  const lines = (
    <>
      <View style={[styles.edge, isOwn ? styles.ownEdge : styles.otherEdge]} />
      <Text
        numberOfLines={1}
        style={[
          styles.name,
          sizes.quote,
          { color: isOwn ? colors.bubbleMineText : colors.accent },
          dirStyle(writtenDir(name)),
        ]}
      >
        {name}
      </Text>
      <OneLine
        style={[
          styles.snippet,
          sizes.quote,
          { color: isOwn ? whiteA(0.75) : colors.textMuted },
          dirStyle(writtenDir(snippet)),
        ]}
      >
        {snippet}
      </OneLine>
    </>
  )
  if (!onJumpTo || replied.id <= 0) return <View style={style}>{lines}</View>
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('chat.jumpToReply')}
      hitSlop={4}
      onPress={() => onJumpTo(replied.id)}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {lines}
    </Pressable>
  )
}

export function ForwardedFrom({ name, isOwn, sizes }: { name: string; isOwn: boolean; sizes: TextSizes }) {
  const sentence = tDynamic('chat.forwardedFrom')
  const [before = '', after] = sentence.split('{name}')
  const color = isOwn ? whiteA(0.55) : colors.accent
  return (
    <View style={styles.forwarded}>
      <Icon name="forward" size={12} color={color} />
      <Text
        numberOfLines={1}
        style={[styles.forwardedText, sizes.small, { color }, dirStyle(writtenDir(sentence))]}
      >
        {after === undefined ? `${sentence} ` : before}
        <Text style={styles.forwardedName}>{name}</Text>
        {after}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  quote: {
    minWidth: 140,
    paddingVertical: 4,
    paddingLeft: 10,
    paddingRight: 8,
    borderRadius: 6,
    overflow: 'hidden',
  },
  ownQuote: { backgroundColor: whiteA(0.12) },
  otherQuote: { backgroundColor: accentA(0.08) },
  // A border would bend around the corners.
  edge: { position: 'absolute', top: 0, bottom: 0, left: 0, width: 3 },
  ownEdge: { backgroundColor: colors.bubbleMineText },
  otherEdge: { backgroundColor: colors.accent },
  pressed: { opacity: 0.7 },
  name: { fontFamily: fonts.semibold },
  snippet: { fontFamily: fonts.regular },
  forwarded: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  forwardedText: { flexShrink: 1, fontFamily: fonts.regular },
  forwardedName: { fontFamily: fonts.semibold },
})
