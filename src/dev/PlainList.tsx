import { LegendList } from '@legendapp/list/react-native'
import { memo } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Message } from '@/messaging/messages/records'
import { colors, fonts, ofSize } from '@/ui/theme'
import { ME } from './sampleMessages'

const PlainBubble = memo(function PlainBubble({ message }: { message: Message }) {
  return (
    <View
      testID="bubble"
      style={[
        styles.bubble,
        message.senderId === ME && styles.own,
        message.type === 'image' && styles.picture,
      ]}
    >
      <Text style={styles.text}>{message.content}</Text>
    </View>
  )
})

const keyOf = ({ id }: Message) => String(id)
const draw = ({ item }: { item: Message }) => <PlainBubble message={item} />

/** What no chat can do without: the list library by itself, with texts on a ground. The bench compares with it. */
export function PlainList({ messages }: { messages: Message[] }) {
  return (
    <LegendList
      style={styles.list}
      data={messages}
      renderItem={draw}
      keyExtractor={keyOf}
      recycleItems={false}
      estimatedItemSize={64}
      drawDistance={500}
      alignItemsAtEnd
      initialScrollAtEnd
      maintainScrollAtEnd
      maintainVisibleContentPosition
    />
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  bubble: {
    maxWidth: '85%',
    alignSelf: 'flex-start',
    marginTop: 2,
    marginHorizontal: 12,
    paddingVertical: 6,
    paddingHorizontal: 12,
    borderRadius: 14,
    backgroundColor: colors.bubbleOther,
  },
  own: { alignSelf: 'flex-end', backgroundColor: colors.bubbleMine },
  picture: { height: 236 },
  text: { fontFamily: fonts.regular, ...ofSize(13.5), color: colors.textPrimary },
})
