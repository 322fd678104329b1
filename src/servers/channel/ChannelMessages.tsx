import { useCallback } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { MessageListState } from '@/chat/list/messageListTypes'
import { repliedMessage } from '@/chat/list/rowContext'
import { type BubbleOf, useRowRenderer } from '@/chat/list/useRowRenderer'
import { MessagePane } from '@/chat/screen/MessagePane'
import { senderProfileId } from '@/chat/screen/senderProfileId'
import { channelTag } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { MediaItem } from '@/media/openMediaFrom'
import { useChannels } from '@/messaging/channels/channelsStore'
import { mentionsMe } from '@/messaging/messages/mentionRules'
import type { Message } from '@/messaging/messages/records'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'
import type { ChannelBubbleActs } from './useChannelActions'
import type { ChannelFacts } from './useChannelFacts'

interface ChannelMessagesProps {
  channel: ChannelFacts
  myId: number | null
  /** All that is loaded, oldest first. */
  messages: Message[]
  list: MessageListState
  acts: ChannelBubbleActs
  onOpenMedia: (item: MediaItem) => void
}

export function ChannelMessages(props: ChannelMessagesProps) {
  const { channel, list, myId } = props
  const { id, name } = channel
  const loaded = useChannels(({ historyLoaded }) => historyLoaded[id] ?? false)
  const loadingOlder = useChannels((state) => state.loadingOlder[id] ?? false)
  const renderRow = useRowRenderer(list, myId, useBubbles(props))
  const loadOlder = useCallback(() => {
    useChannels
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
      loaded={loaded}
      empty={<EmptyNote name={name} />}
    />
  )
}

function EmptyNote({ name }: { name: string }) {
  return (
    <View style={styles.empty}>
      <Text style={styles.sign}>#</Text>
      <AppText style={styles.start}>{t('channel.startIn', { channel: channelTag(name) })}</AppText>
    </View>
  )
}

function useBubbles(props: ChannelMessagesProps): BubbleOf {
  const { channel, myId, messages, acts, onOpenMedia } = props
  const { canSend, myRoleIds } = channel
  return useCallback(
    (message) => {
      const { replyTo, senderId, meta } = message
      return {
        ...acts,
        onOpenMedia,
        onReply: canSend ? acts.onReply : undefined,
        onOpenSender: senderProfileId(message, myId) === null ? undefined : acts.onOpenSender,
        isGroup: true,
        welcomeLines: true,
        contentIsCaption: true,
        replied: repliedMessage({ replyTo, replyPreview: null }, messages),
        mentioned: senderId !== myId && mentionsMe(meta, myId, myRoleIds),
      }
    },
    [canSend, myRoleIds, myId, messages, acts, onOpenMedia],
  )
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', gap: 4, paddingHorizontal: 32 },
  sign: { fontFamily: fonts.bold, ...ofSize(40), color: colors.textMuted },
  start: { ...textStyles.body, fontFamily: fonts.medium, color: colors.textSecondary, textAlign: 'center' },
})
