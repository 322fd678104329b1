import { memo, useCallback } from 'react'
import { Composer } from '@/chat/composer/Composer'
import { useGroupMentions } from '@/chat/composer/useGroupMentions'
import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import type { GifItem } from '@/core/protocol'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { gifSendData } from '@/messaging/messages/gifRules'
import { ComposerNote } from './ComposerNote'
import type { ChatFacts } from './useChatFacts'
import { useComposerInset } from './useComposerInset'
import type { WritingTarget } from './useWritingTarget'

interface ChatComposerProps {
  chat: ChatFacts
  myId: number | null
  writing: WritingTarget
  /** Something was written, and is to be seen. */
  onSent: () => void
  onAttach: () => void
  onVoice: (recorded: RecordedVoice) => Promise<void>
}

/** Where the user writes, or is told that nobody can. */
export const ChatComposer = memo(function ChatComposer(props: ChatComposerProps) {
  const bottomInset = useComposerInset()
  if (props.chat.readOnly) return <ComposerNote text={t('chat.serviceReadOnly')} bottomInset={bottomInset} />
  return <Writer {...props} bottomInset={bottomInset} />
})

function Writer(props: ChatComposerProps & { bottomInset: number }) {
  const { chat, myId, writing, onSent, onAttach, onVoice, bottomInset } = props
  const { id, isGroup } = chat
  const { replyTo, editing, drop, takeReply } = writing
  const mention = useGroupMentions(id, isGroup, myId)

  const send = useCallback(
    (text: string) => {
      useChat.getState().sendText(id, text, replyTo?.id ?? null)
      drop()
      onSent()
    },
    [id, replyTo, drop, onSent],
  )
  const edit = useCallback(
    (text: string) => {
      const done = !editing || useChat.getState().editMessage(id, editing.id, text)
      if (done) drop()
      return done
    },
    [id, editing, drop],
  )
  const sendGif = useCallback(
    (item: GifItem) => {
      const replyTo = takeReply()
      useChat.getState().sendMessage(id, { content: '', type: 'image', ...gifSendData(item), replyTo })
      onSent()
    },
    [id, takeReply, onSent],
  )
  const type = useCallback((on: boolean) => useChat.getState().setTyping(id, on), [id])
  return (
    <Composer
      replyTo={replyTo}
      editing={editing}
      onCancelContext={drop}
      onSend={send}
      onEdit={edit}
      onTyping={type}
      onAttach={onAttach}
      onVoice={onVoice}
      onGif={sendGif}
      mention={mention}
      bottomInset={bottomInset}
    />
  )
}
