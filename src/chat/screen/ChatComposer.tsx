import { memo, useCallback } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Composer } from '@/chat/composer/Composer'
import { useGroupMentions } from '@/chat/composer/useGroupMentions'
import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import type { GifItem } from '@/core/protocol'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { gifSendData } from '@/messaging/messages/gifRules'
import { insetBeyond } from '@/ui/insets'
import { colors, fonts } from '@/ui/theme'
import type { ChatFacts } from './useChatFacts'
import type { WritingTarget } from './useWritingTarget'

/** The composer's own space below; the screen's edge only needs what goes beyond it. */
const OWN_SPACE = 10

interface ChatComposerProps {
  chat: ChatFacts
  myId: number | null
  writing: WritingTarget
  onAttach: () => void
  onVoice: (recorded: RecordedVoice) => Promise<void>
}

/** Where the user writes, or is told that nobody can. */
export const ChatComposer = memo(function ChatComposer(props: ChatComposerProps) {
  const bottomInset = insetBeyond(useSafeAreaInsets().bottom, OWN_SPACE)
  if (props.chat.readOnly) return <ReadOnlyNote bottomInset={bottomInset} />
  return <Writer {...props} bottomInset={bottomInset} />
})

function Writer(props: ChatComposerProps & { bottomInset: number }) {
  const { chat, myId, writing, onAttach, onVoice, bottomInset } = props
  const { id, isGroup } = chat
  const { replyTo, editing, drop, takeReply } = writing
  const mention = useGroupMentions(id, isGroup, myId)

  const send = useCallback(
    (text: string) => {
      useChat.getState().sendText(id, text, replyTo?.id ?? null)
      drop()
    },
    [id, replyTo, drop],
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
    },
    [id, takeReply],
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

function ReadOnlyNote({ bottomInset }: { bottomInset: number }) {
  return (
    <View style={[styles.note, { marginBottom: 10 + bottomInset }]}>
      <Text style={[styles.noteText, dirStyle(langDir())]}>{t('chat.serviceReadOnly')}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  note: {
    marginTop: 6,
    marginHorizontal: 10,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 16,
    backgroundColor: colors.composerBg,
  },
  noteText: {
    color: colors.textSecondary,
    fontFamily: fonts.regular,
    fontSize: 13,
    lineHeight: 21,
    textAlign: 'center',
  },
})
