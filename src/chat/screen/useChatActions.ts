import { useMemo, useState } from 'react'
import { openCallScreen } from '@/call-ui/ring/answer'
import { useCall } from '@/calls/callStore'
import type { MessageBubbleProps } from '@/chat/bubbleTypes'
import type { MessageListState } from '@/chat/list/messageListTypes'
import { copyMessages } from '@/chat/message-menu/copyMessages'
import type { DeleteRequest } from '@/chat/message-menu/DeleteDialog'
import { burstEmoji, reactionLanding } from '@/chat/message-menu/emojiFlight'
import { openMessageActions } from '@/chat/message-menu/messageActions'
import { messageMenuActions, selectionActions } from '@/chat/message-menu/messageMenuRules'
import { QUICK_REACTION } from '@/chat/message-menu/reactionEmojis'
import { useOpenPerson } from '@/chat/openPerson'
import { type AlbumRuns, albumSelectIds } from '@/chat/texts/albumRules'
import { asToldHere } from '@/chat/texts/serviceNoticeText'
import type { CallType } from '@/core/protocol'
import { t } from '@/i18n/text'
import { saveAllToPhone } from '@/media/files/saving'
import { useChat } from '@/messaging/chats/chatStore'
import { isCleared } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { canReportMessage } from '@/reports/abuseReportRules'
import { openMessageReport } from '@/reports/reportOpeners'
import { haptic } from '@/ui/haptics'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import type { SelectionActs } from './SelectionBar'
import { senderProfileId } from './senderProfileId'
import { type ChatFacts, callConversation } from './useChatFacts'
import { useClearedMark, type WritingTarget } from './useWritingTarget'

/** What a bubble asks of its screen. The functions stay the same, so that no bubble is drawn for them. */
export type BubbleActs = Required<
  Pick<
    MessageBubbleProps,
    | 'onLongPress'
    | 'onReply'
    | 'onQuickReact'
    | 'onToggleReaction'
    | 'onRetry'
    | 'onDiscard'
    | 'onJumpTo'
    | 'onOpenSender'
    | 'onToggleSelect'
  >
>

interface ChatActionsInput {
  chat: ChatFacts
  myId: number | null
  list: MessageListState
  albums: AlbumRuns
  writing: WritingTarget
}

export interface ChatActions {
  bubble: BubbleActs
  /** null while nothing is selected. */
  selection: SelectionActs | null
  forwarding: Message[]
  stopForwarding: () => void
  deletion: DeleteRequest | null
  confirmDeletion: () => void
  cancelDeletion: () => void
  startCall: (kind: CallType) => void
}

const NOTHING: Message[] = []

/** The living items of the album that a message stands in, when there are several. */
function albumOf(albums: AlbumRuns, message: Message): Message[] | null {
  const living = albums.byId.get(message.id)?.rows.filter((row) => !row.isDeleted) ?? []
  return living.length > 1 ? living : null
}

/** What the user does on a chat's screen beyond reading and writing. */
export function useChatActions({ chat, myId, list, albums, writing }: ChatActionsInput): ChatActions {
  const { id } = chat
  const openPerson = useOpenPerson()
  const [forwarding, setForwarding] = useState(NOTHING)
  const [request, setRequest] = useState<DeleteRequest | null>(null)
  const mark = useClearedMark(id)
  const deletion = request?.list.some((message) => isCleared(message, mark)) ? null : request

  /** What leaves the chat says what the user has read there. */
  const asRead = (messages: Message[]) => (chat.readOnly ? messages.map(asToldHere) : messages)
  const copy = (messages: Message[]) => void copyMessages(asRead(messages))
  const forward = (messages: Message[]) => setForwarding(asRead(messages))

  const react = useLatest((message: Message, emoji: string) =>
    useChat.getState().reactToMessage(id, message.id, emoji),
  )

  const openMenu = useLatest<Parameters<BubbleActs['onLongPress']>, void>((message, info) => {
    const isOwn = message.senderId === myId
    const actions = messageMenuActions(message, { isOwn, chat: true, readOnly: chat.readOnly })
    if (!Object.values(actions).includes(true)) return
    const album = albumOf(albums, message)
    const rows = albums.byId.get(message.id)?.rows
    const reportable = canReportMessage(message, myId, { service: chat.readOnly, saved: chat.isSaved })
    openMessageActions({
      message,
      isOwn,
      myId,
      at: { x: info.x, y: info.y },
      rect: info.rect,
      clone: info.clone,
      actions,
      onReact: (emoji) => react(message, emoji),
      onReply: () => writing.reply(message),
      onCopy: () => copy([message]),
      onForward: () => forward(album ?? [message]),
      onEdit: () => writing.edit(message),
      // Its deleted items count as well: without them the album would not show as selected.
      onSelect: () => list.startSelect(rows ? albumSelectIds(rows) : message.id),
      onDelete: () =>
        setRequest({
          list: album?.filter((row) => row.senderId === myId) ?? [message],
          someNotOwn: false,
          fromSelection: false,
        }),
      onSave: () => void saveAllToPhone(album ?? [message]),
      onReport: reportable ? () => openMessageReport(message) : undefined,
    })
  })

  const quickReact = useLatest<Parameters<BubbleActs['onQuickReact']>, void>((message, at, rect) => {
    const given = message.reactions?.some(
      (reaction) => reaction.userId === myId && reaction.emoji === QUICK_REACTION,
    )
    if (!given) burstEmoji(QUICK_REACTION, at, rect && reactionLanding(rect, message.senderId === myId))
    haptic('select')
    react(message, QUICK_REACTION)
  })

  const jumpTo = useLatest((messageId: number) => {
    const target = albums.byId.get(messageId)?.rows[0]?.id ?? messageId
    if (!list.jumpTo(target)) toast(t('chat.notLoadedYet'))
  })

  const openSender = useLatest((message: Message) => {
    const sender = senderProfileId(message, myId, { service: chat.readOnly })
    if (sender !== null) void openPerson(sender)
  })

  const toggleSelect = useLatest((message: Message) => {
    const album = albums.byId.get(message.id)
    if (album) list.toggleSelectMany(albumSelectIds(album.rows))
    else list.toggleSelect(message)
  })

  const bubble = useMemo<BubbleActs>(
    () => ({
      onLongPress: openMenu,
      onReply: writing.reply,
      onQuickReact: quickReact,
      onToggleReaction: react,
      onRetry: ({ tempId }) => tempId && useChat.getState().retryMessage(id, tempId),
      onDiscard: ({ tempId }) => tempId && useChat.getState().discardMessage(id, tempId),
      onJumpTo: jumpTo,
      onOpenSender: openSender,
      onToggleSelect: toggleSelect,
    }),
    [id, openMenu, writing.reply, quickReact, react, jumpTo, openSender, toggleSelect],
  )

  const { selectedMessages: selected, clearSelect } = list
  const allowed = selectionActions(selected, myId, { chat: true })
  const copySelected = () => {
    copy(selected)
    clearSelect()
  }
  const forwardSelected = () => {
    forward(allowed.forwardable)
    clearSelect()
  }
  const deleteSelected = () =>
    setRequest({
      list: allowed.deletable,
      someNotOwn: allowed.deletable.length < selected.length,
      fromSelection: true,
    })

  const confirmDeletion = () => {
    if (!deletion) return
    for (const message of deletion.list) useChat.getState().deleteMessage(id, message.id)
    if (deletion.fromSelection) clearSelect()
    setRequest(null)
  }

  const startCall = useLatest(async (kind: CallType) => {
    if (!chat.known) return
    if (await useCall.getState().startCall(callConversation(chat), kind)) openCallScreen()
  })

  return {
    bubble,
    selection: list.selecting
      ? {
          count: selected.length,
          onClose: clearSelect,
          onCopy: allowed.copy ? copySelected : undefined,
          onForward: allowed.forward ? forwardSelected : undefined,
          onDelete: allowed.delete ? deleteSelected : undefined,
        }
      : null,
    forwarding,
    stopForwarding: () => setForwarding(NOTHING),
    deletion,
    confirmDeletion,
    cancelDeletion: () => setRequest(null),
    startCall,
  }
}
