import { memo, useCallback, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SlashController } from '@/bots/slash/slashController'
import { Composer } from '@/chat/composer/Composer'
import { useChannelMentions } from '@/chat/composer/useChannelMentions'
import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import { ComposerNote } from '@/chat/screen/ComposerNote'
import { useComposerInset } from '@/chat/screen/useComposerInset'
import type { GifItem } from '@/core/protocol'
import { channelTag } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { gifSendData } from '@/messaging/messages/gifRules'
import type { Message } from '@/messaging/messages/records'
import type { ChannelFacts } from './useChannelFacts'

const NAME_MAX = 24

interface ChannelComposerProps {
  channel: ChannelFacts
  myId: number | null
  slash: SlashController
  replyTo: Message | null
  /** Gives the id of the message being answered and takes it off the composer. */
  takeReply: () => number | null
  /** Puts it back, unless another one is being answered by now. */
  returnReply: (message: Message | null) => void
  /** Something was written, and is to be seen. */
  onSent: () => void
  onAttach: () => void
  onVoice: (recorded: RecordedVoice) => Promise<void>
}

/** Where the user writes, or is told why they cannot. */
export const ChannelComposer = memo(function ChannelComposer(props: ChannelComposerProps) {
  const { canSend, lockedText } = props.channel
  const bottomInset = useComposerInset()
  const [wasOpen, setWasOpen] = useState(canSend)
  if (canSend && !wasOpen) setWasOpen(true)
  return (
    <>
      {wasOpen && (
        // It stays behind the note: whoever may write again finds what they had begun.
        <View style={!canSend && styles.away}>
          <Writer {...props} bottomInset={bottomInset} />
        </View>
      )}
      {!canSend && <ComposerNote text={lockedText ?? ''} icon="lock" bottomInset={bottomInset} />}
    </>
  )
})

function Writer(props: ChannelComposerProps & { bottomInset: number }) {
  const { channel, myId, slash, replyTo, takeReply, returnReply } = props
  const { onSent, onAttach, onVoice, bottomInset } = props
  const { id, serverId, name, roles, mentionAll, canAttach } = channel
  const mention = useChannelMentions(serverId, roles, mentionAll, myId)
  const send = useCallback(
    (text: string) => {
      // Taken now: a text may be held back while the user begins to answer another message.
      const replyId = slash.planOf(text).kind === 'message' ? takeReply() : null
      const post = () => useChannels.getState().send(id, { content: text.trim(), replyTo: replyId })
      if (!slash.claim(text, post, () => returnReply(replyTo))) post()
      onSent()
    },
    [id, slash, replyTo, takeReply, returnReply, onSent],
  )
  const sendGif = useCallback(
    (item: GifItem) => {
      const replyTo = takeReply()
      useChannels.getState().send(id, { content: '', type: 'image', ...gifSendData(item), replyTo })
      onSent()
    },
    [id, takeReply, onSent],
  )
  const type = useCallback((on: boolean) => useChannels.getState().setTyping(id, on), [id])
  return (
    <Composer
      replyTo={replyTo}
      placeholder={t('channel.messagePh', { channel: channelTag(name, NAME_MAX) })}
      onCancelContext={takeReply}
      onSend={send}
      onTyping={type}
      onAttach={canAttach ? onAttach : undefined}
      onVoice={canAttach ? onVoice : undefined}
      onGif={canAttach ? sendGif : undefined}
      mention={mention}
      textHook={slash.textHook}
      bottomInset={bottomInset}
    />
  )
}

const styles = StyleSheet.create({
  away: { display: 'none' },
})
