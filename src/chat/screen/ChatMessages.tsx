import { useCallback } from 'react'
import { StyleSheet } from 'react-native'
import type { MessageListState } from '@/chat/list/messageListTypes'
import { repliedMessage } from '@/chat/list/rowContext'
import { type BubbleOf, useRowRenderer } from '@/chat/list/useRowRenderer'
import {
  albumCaptionRow,
  type AlbumGroup,
  type AlbumRuns,
  albumSelectIds,
  allSelected,
} from '@/chat/texts/albumRules'
import type { CallPairs } from '@/chat/texts/callLines'
import { t } from '@/i18n/text'
import type { MediaItem } from '@/media/openMediaFrom'
import { useChat } from '@/messaging/chats/chatStore'
import { mentionsMe } from '@/messaging/messages/mentionRules'
import type { Message } from '@/messaging/messages/records'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { MessagePane } from './MessagePane'
import { senderProfileId } from './senderProfileId'
import type { BubbleActs } from './useChatActions'
import type { ChatFacts } from './useChatFacts'

interface ChatMessagesProps {
  chat: ChatFacts
  myId: number | null
  /** All that is loaded, oldest first. */
  messages: Message[]
  list: MessageListState
  albums: AlbumRuns
  callPairs: CallPairs['merged']
  acts: BubbleActs
  onOpenMedia: (item: MediaItem) => void
}

/** The messages of a chat as they stand on its screen. */
export function ChatMessages(props: ChatMessagesProps) {
  const { chat, list, myId } = props
  const { id } = chat
  const loadingOlder = useChat((state) => state.loadingOlder[id] ?? false)
  const isKnown = useChat(
    ({ hasOlder, cleared, messages }) => id in hasOlder || (id in cleared && id in messages),
  )
  const renderRow = useRowRenderer(list, myId, useBubbles(props))
  const loadOlder = useCallback(() => {
    useChat
      .getState()
      .loadOlder(id)
      .catch(() => {})
  }, [id])
  return (
    <MessagePane
      list={list}
      renderRow={renderRow}
      onNearOldest={loadOlder}
      loadingOlder={loadingOlder}
      loaded={isKnown}
      empty={<AppText style={styles.empty}>{t('chat.empty')}</AppText>}
    />
  )
}

function useBubbles(props: ChatMessagesProps): BubbleOf {
  const { chat, myId, messages, list, albums, callPairs, acts, onOpenMedia } = props
  const { isGroup, readOnly } = chat
  const { keyOf, selected } = list
  return useCallback(
    (row) => {
      const key = keyOf(row)
      if (albums.hidden.has(key)) return null
      const album = albums.lead.get(key)
      const message = album?.shown ?? row
      const isOwn = message.senderId === myId
      const hasProfile = isGroup && senderProfileId(message, myId, { service: readOnly }) !== null
      return {
        ...acts,
        onOpenMedia,
        onReply: readOnly ? undefined : acts.onReply,
        onOpenSender: hasProfile ? acts.onOpenSender : undefined,
        message,
        album: album && album.tiles.length > 1 ? album.tiles : undefined,
        callPair: row.type === 'system' ? callPairs.get(row.id) : undefined,
        isOwn,
        isGroup,
        replied: repliedMessage(message, messages),
        service: readOnly,
        mentioned: isGroup && !isOwn && mentionsUser(message, album, myId),
        selected: isRowSelected(row, album, selected),
      }
    },
    [isGroup, readOnly, myId, messages, keyOf, selected, albums, callPairs, acts, onOpenMedia],
  )
}

function mentionsUser(message: Message, album: AlbumGroup | undefined, myId: number | null): boolean {
  return mentionsMe(message.meta, myId) || (!!album && mentionsMe(albumCaptionRow(album.rows)?.meta, myId))
}

function isRowSelected(row: Message, album: AlbumGroup | undefined, selected: ReadonlySet<number>): boolean {
  return album ? allSelected(selected, albumSelectIds(album.rows)) : selected.has(row.id)
}

const styles = StyleSheet.create({
  empty: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 14,
    overflow: 'hidden',
    color: colors.textSecondary,
    backgroundColor: colors.bgTertiary,
  },
})
