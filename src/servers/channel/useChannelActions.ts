import { useMemo } from 'react'
import type { MessageListState } from '@/chat/list/messageListTypes'
import { copyMessages } from '@/chat/message-menu/copyMessages'
import { openMessageActions } from '@/chat/message-menu/messageActions'
import { messageMenuActions, selectionActions } from '@/chat/message-menu/messageMenuRules'
import { useOpenPerson } from '@/chat/openPerson'
import type { SelectionActs } from '@/chat/screen/SelectionBar'
import { senderProfileId } from '@/chat/screen/senderProfileId'
import type { BubbleActs } from '@/chat/screen/useChatActions'
import { saveAllToPhone } from '@/media/files/saving'
import { useChannels } from '@/messaging/channels/channelsStore'
import type { Message } from '@/messaging/messages/records'
import { canReportMessage } from '@/reports/abuseReportRules'
import { openMessageReport } from '@/reports/reportOpeners'
import { usePinItems } from '@/servers/pins/usePinItems'
import { useLatest } from '@/ui/useLatest'
import type { ChannelFacts } from './useChannelFacts'

export type ChannelBubbleActs = Omit<BubbleActs, 'onQuickReact'>

interface ChannelActionsInput {
  channel: ChannelFacts
  myId: number | null
  list: MessageListState
  onReply: (message: Message) => void
  onJump: (messageId: number) => void
}

interface ChannelActions {
  /** The functions stay the same, so that no bubble is drawn for them. */
  bubble: ChannelBubbleActs
  /** null while nothing is selected. */
  selection: SelectionActs | null
}

/** What the user does with the messages of a channel. */
export function useChannelActions({
  channel,
  myId,
  list,
  onReply,
  onJump,
}: ChannelActionsInput): ChannelActions {
  const { id, serverId, canSend } = channel
  const openPerson = useOpenPerson()
  const pinItems = usePinItems(serverId, id)

  const openMenu = useLatest<Parameters<BubbleActs['onLongPress']>, void>((message, info) => {
    const isOwn = message.senderId === myId
    const actions = messageMenuActions(message, { isOwn, chat: false, readOnly: !canSend })
    if (!Object.values(actions).includes(true)) return
    openMessageActions({
      message,
      isOwn,
      myId,
      at: { x: info.x, y: info.y },
      rect: info.rect,
      clone: info.clone,
      actions,
      onReply: () => onReply(message),
      onCopy: () => void copyMessages([message]),
      onSave: () => void saveAllToPhone([message]),
      onSelect: () => list.startSelect(message.id),
      extra: pinItems(message),
      onReport: canReportMessage(message, myId) ? () => openMessageReport(message) : undefined,
    })
  })

  const openSender = useLatest((message: Message) => {
    const sender = senderProfileId(message, myId)
    if (sender !== null) void openPerson(sender)
  })

  const { toggleSelect } = list
  const bubble = useMemo<ChannelBubbleActs>(() => {
    const { toggleReaction, retry, discard } = useChannels.getState()
    return {
      onLongPress: openMenu,
      onReply,
      onToggleReaction: (message, emoji) => void toggleReaction(id, message.id, emoji),
      onRetry: ({ tempId }) => tempId && retry(id, tempId),
      onDiscard: ({ tempId }) => tempId && discard(id, tempId),
      onJumpTo: onJump,
      onOpenSender: openSender,
      onToggleSelect: toggleSelect,
    }
  }, [id, openMenu, onReply, onJump, openSender, toggleSelect])

  const { selectedMessages: selected, clearSelect } = list
  const selection = useMemo(() => {
    if (!selected.length) return null
    const copySelected = () => {
      void copyMessages(selected)
      clearSelect()
    }
    const { copy } = selectionActions(selected, myId, { chat: false })
    return { count: selected.length, onClose: clearSelect, onCopy: copy ? copySelected : undefined }
  }, [selected, clearSelect, myId])

  return { bubble, selection }
}
