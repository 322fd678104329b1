import { useLocalSearchParams } from 'expo-router'
import { useCallback, useMemo, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { MessageBubble } from '@/chat/bubble/MessageBubble'
import { MessageCell } from '@/chat/list/MessageCell'
import { MessageList } from '@/chat/list/MessageList'
import { ScrollDownButton } from '@/chat/list/ScrollDownButton'
import { useMessageList } from '@/chat/list/useMessageList'
import { dayKey, formatDateSeparator } from '@/i18n/format'
import type { Message } from '@/messaging/messages/records'
import { colors } from '@/ui/theme'
import { DevButton, say } from './DevParts'
import { PlainList } from './PlainList'
import { longTalk, ME, sample, SARA } from './sampleMessages'

const COUNT = 5000
const FIRST_ID = 100_000
const PAGE = 50

/**
 * A chat of thousands of messages without its screen, to measure the list by itself. The address `?plain=1`
 * shows what it is measured by.
 */
export function LongListScreen() {
  const [opened, setOpened] = useState(0)
  const { plain } = useLocalSearchParams()
  const List = plain ? PlainLongList : LongList
  return <List key={opened} reopen={() => setOpened(opened + 1)} />
}

const talk = longTalk(COUNT, FIRST_ID)

const withNext = (messages: Message[], more: Partial<Message>): Message[] => [
  ...messages,
  sample((messages.at(-1)?.id ?? 0) + 1, { content: say('پیام تازه', 'New one'), ...more }),
]

function PlainLongList({ reopen }: { reopen: () => void }) {
  const [messages, setMessages] = useState(talk)
  return (
    <View style={styles.screen}>
      <View style={styles.bar}>
        <DevButton testID="list-reopen" label={say('از نو', 'Reopen')} onPress={reopen} />
        <DevButton
          testID="list-other"
          label={say('رسیدن', 'Receive')}
          onPress={() => setMessages((old) => withNext(old, SARA))}
        />
      </View>
      <PlainList messages={messages} />
    </View>
  )
}

function LongList({ reopen }: { reopen: () => void }) {
  const insets = useSafeAreaInsets()
  const [messages, setMessages] = useState(talk)
  const list = useMessageList({ messages, myId: ME })
  const { data, keyOf, selecting, selected, toggleSelect, highlightOf } = list

  const add = (more: Partial<Message>) => setMessages((old) => withNext(old, more))
  const addOlder = () => setMessages((old) => [...longTalk(PAGE, (old[0]?.id ?? 0) - PAGE), ...old])

  const byId = useMemo(() => new Map(messages.map((message) => [message.id, message])), [messages])
  const renderRow = useCallback(
    (message: Message, index: number) => {
      const older = data[index + 1]
      const startsDay = !older || dayKey(older.createdAt) !== dayKey(message.createdAt)
      return (
        <MessageCell
          cellKey={keyOf(message)}
          index={index}
          dateLabel={startsDay ? formatDateSeparator(message.createdAt) : ''}
        >
          <MessageBubble
            message={message}
            myId={ME}
            isOwn={message.senderId === ME}
            showAvatar={older?.senderId !== message.senderId}
            replied={message.replyTo ? byId.get(message.replyTo) : null}
            selecting={selecting}
            selected={selected.has(message.id)}
            highlight={highlightOf(message.id)}
            onToggleSelect={toggleSelect}
            onLongPress={noop}
            onReply={noop}
            onQuickReact={noop}
            onToggleReaction={noop}
          />
        </MessageCell>
      )
    },
    [data, keyOf, byId, selecting, selected, toggleSelect, highlightOf],
  )

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <View style={styles.bar}>
        <DevButton testID="list-reopen" label={say('از نو', 'Reopen')} onPress={reopen} />
        <DevButton testID="list-own" label={say('فرستادن', 'Send')} onPress={() => add({})} />
        <DevButton testID="list-other" label={say('رسیدن', 'Receive')} onPress={() => add(SARA)} />
        <DevButton testID="list-older" label={say('قدیمی\u200cتر', 'Older')} onPress={addOlder} />
        <DevButton
          testID="list-remove"
          label={say('حذف', 'Remove')}
          onPress={() => setMessages((old) => old.toSpliced(-3, 1))}
        />
        <DevButton
          testID="list-jump"
          label={say('پرش', 'Jump')}
          onPress={() => list.jumpTo(FIRST_ID + COUNT - 300)}
        />
      </View>
      <View style={styles.list}>
        <MessageList list={list} renderRow={renderRow} />
        <ScrollDownButton
          show={list.showDown}
          count={list.unseen}
          hidden={selecting}
          onPress={list.toBottom}
        />
      </View>
    </View>
  )
}

const noop = () => {}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  bar: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 8 },
  list: { flex: 1 },
})
