import { type ReactNode, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { MessageList } from '@/chat/list/MessageList'
import type { MessageListProps } from '@/chat/list/messageListTypes'
import { ScrollDownButton } from '@/chat/list/ScrollDownButton'
import { useRowKeys } from '@/chat/list/useRowKeys'
import { useOverlayOpen } from '@/ui/layers/overlay'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { ChatWall } from './ChatWall'

interface MessagePaneProps extends Omit<MessageListProps, 'scrollEnabled'> {
  /** The newest messages have come, if there are any. */
  loaded: boolean
  /** Stands in the middle when there are none. */
  empty: ReactNode
}

/** The messages of a chat or a channel with what floats over them. */
export function MessagePane({ loaded, loadingOlder, empty, ...props }: MessagePaneProps) {
  const { list } = props
  const covered = useOverlayOpen()
  const rows = useRef<View>(null)
  useRowKeys(rows, list.selecting)
  const isEmpty = list.data.length === 0
  return (
    <>
      <ChatWall />
      <View ref={rows} style={styles.rows}>
        {/* A message that has just come may stand there before all others. */}
        <MessageList {...props} loadingOlder={loadingOlder || !loaded} scrollEnabled={!covered} />
      </View>
      {isEmpty && <View style={styles.middle}>{loaded ? empty : <SlowSpinner />}</View>}
      <ScrollDownButton
        show={list.showDown && !isEmpty}
        count={list.unseen}
        hidden={covered || list.selecting}
        onPress={list.toBottom}
      />
    </>
  )
}

const styles = StyleSheet.create({
  rows: { flex: 1 },
  middle: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
})
