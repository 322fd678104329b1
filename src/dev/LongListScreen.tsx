import { useLocalSearchParams } from 'expo-router'
import { type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { MessageList } from '@/chat/list/MessageList'
import { repliedMessage } from '@/chat/list/rowContext'
import { ScrollDownButton } from '@/chat/list/ScrollDownButton'
import { useMessageList } from '@/chat/list/useMessageList'
import { useRowRenderer } from '@/chat/list/useRowRenderer'
import type { Message } from '@/messaging/messages/records'
import { colors } from '@/ui/theme'
import { DevButton, say } from './DevParts'
import { PlainList } from './PlainList'
import { longTalk, ME, sample, SARA } from './sampleMessages'

const COUNT = 5000
const FIRST_ID = 100_000
const PAGE = 50

const talk = longTalk(COUNT, FIRST_ID)

type Jump = (messageId: number) => void

/**
 * A chat of thousands of messages without its screen, to measure the list by itself. The address `?plain=1`
 * shows what it is measured by.
 */
export function LongListScreen() {
  const { plain } = useLocalSearchParams()
  const insets = useSafeAreaInsets()
  const [{ opened, messages }, setShown] = useState({ opened: 0, messages: talk })
  const jump = useRef<Jump>(null)
  const change = (next: (old: Message[]) => Message[]) =>
    setShown((old) => ({ ...old, messages: next(old.messages) }))
  const add = (more: Partial<Message>) =>
    change((old) => [
      ...old,
      sample((old.at(-1)?.id ?? 0) + 1, { content: say('پیام تازه', 'New one'), ...more }),
    ])

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <View style={styles.bar}>
        <DevButton
          testID="list-reopen"
          label={say('از نو', 'Reopen')}
          onPress={() => setShown({ opened: opened + 1, messages: talk })}
        />
        <DevButton testID="list-own" label={say('فرستادن', 'Send')} onPress={() => add({})} />
        <DevButton testID="list-other" label={say('رسیدن', 'Receive')} onPress={() => add(SARA)} />
        <DevButton
          testID="list-older"
          label={say('قدیمی\u200cتر', 'Older')}
          onPress={() => change((old) => [...longTalk(PAGE, (old[0]?.id ?? 0) - PAGE), ...old])}
        />
        <DevButton
          testID="list-remove"
          label={say('حذف', 'Remove')}
          onPress={() => change((old) => old.toSpliced(-3, 1))}
        />
        <DevButton
          testID="list-jump"
          label={say('پرش', 'Jump')}
          onPress={() => jump.current?.(FIRST_ID + COUNT - 300)}
        />
      </View>
      {plain ? (
        <PlainList key={opened} messages={messages} />
      ) : (
        <LongList key={opened} messages={messages} jump={jump} />
      )}
    </View>
  )
}

function LongList({ messages, jump }: { messages: Message[]; jump: Ref<Jump> }) {
  const list = useMessageList({ messages, myId: ME })
  const { selecting, toggleSelect, jumpTo } = list
  useImperativeHandle(jump, () => jumpTo, [jumpTo])
  const bubbleOf = useCallback(
    (row: Message) => ({
      replied: repliedMessage(row, messages),
      onToggleSelect: toggleSelect,
      onLongPress: noop,
      onReply: noop,
      onQuickReact: noop,
      onToggleReaction: noop,
    }),
    [messages, toggleSelect],
  )
  const renderRow = useRowRenderer(list, ME, bubbleOf)
  return (
    <View style={styles.list}>
      <MessageList list={list} renderRow={renderRow} />
      <ScrollDownButton show={list.showDown} count={list.unseen} hidden={selecting} onPress={list.toBottom} />
    </View>
  )
}

const noop = () => {}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  bar: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 8 },
  list: { flex: 1 },
})
