import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { EphemeralNotes } from '@/bots/EphemeralNotes'
import { useSlash } from '@/bots/slash/slashController'
import { SlashPalette } from '@/bots/slash/SlashPalette'
import { channelFiles } from '@/chat/files/fileTargets'
import { UploadBar } from '@/chat/files/UploadBar'
import { useFileSending } from '@/chat/files/useFileSending'
import { useMessageList } from '@/chat/list/useMessageList'
import type { SelectionActs } from '@/chat/screen/SelectionBar'
import type { MediaItem } from '@/media/openMediaFrom'
import { MediaViewer } from '@/media/viewer/MediaViewer'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { indexOfMessage, oldestId } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { usePinJumps } from '@/servers/pins/pinJumps'
import { FadedView } from '@/ui/motion/FadedView'
import { useHeld } from '@/ui/motion/usePresence'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { ChannelComposer } from './ChannelComposer'
import { ChannelMessages } from './ChannelMessages'
import { useChannelActions } from './useChannelActions'
import type { ChannelFacts } from './useChannelFacts'
import { useChannelJump } from './useChannelJump'
import { useChannelSearch } from './useChannelSearch'
import { useChannelVisit } from './useChannelVisit'

const NONE: Message[] = []

interface TextChannelProps {
  channel: ChannelFacts
  /** The user has lost the server, and its messages with it. */
  leaving: boolean
  /** Hears what can be done with the selected messages; null when none are. */
  onSelection: (selection: SelectionActs | null) => void
  search: { open: boolean; onClose: () => void }
}

/** The messages of a channel, and where the user writes new ones. */
export function TextChannel({ channel, leaving, onSelection, search }: TextChannelProps) {
  const { id, serverId, canSend } = channel
  useChannelVisit(id, 'text')
  const myId = useChat((state) => state.user?.id ?? null)
  const present = useChannels((state) => state.messages[id] ?? NONE)
  const messages = useHeld(present, !leaving)
  const list = useMessageList({ messages, myId })

  const [answered, setReplyTo] = useState<Message | null>(null)
  const place = answered ? indexOfMessage(messages, answered.id) : -1
  // A deleted message has left the list, which still reaches back beyond it.
  const isGone = !!answered && answered.id > oldestId(messages) && place < 0
  // It may have been edited since.
  const replyTo = isGone ? null : (messages[place] ?? answered)
  const takeReply = useLatest(() => {
    setReplyTo(null)
    return replyTo?.id ?? null
  })
  const returnReply = useLatest((message: Message | null) => setReplyTo(replyTo ?? message))
  const slash = useSlash(serverId, id)
  const [target] = useState(() => channelFiles(id))
  const files = useFileSending(target, takeReply)
  const [viewed, setViewed] = useState<MediaItem | null>(null)

  const { jump, isLooking } = useChannelJump(id, list.jumpTo)
  usePinJumps(id, (messageId) => {
    search.onClose()
    void jump(messageId)
  })
  const { bar, hits } = useChannelSearch({ channelId: id, ...search, onJump: jump })
  const { bubble, selection } = useChannelActions({ channel, myId, list, onReply: setReplyTo, onJump: jump })
  useEffect(() => onSelection(selection), [onSelection, selection])
  useEffect(() => () => onSelection(null), [onSelection])

  return (
    <>
      {bar}
      <View style={styles.messages}>
        <View style={styles.messages}>
          <FadedView away={hits !== null} style={styles.messages}>
            <ChannelMessages
              channel={channel}
              myId={myId}
              messages={messages}
              list={list}
              acts={bubble}
              onOpenMedia={setViewed}
            />
          </FadedView>
          {isLooking && (
            <View style={styles.looking}>
              <SlowSpinner style={styles.spinner} />
            </View>
          )}
          {hits}
        </View>
        {!search.open && <EphemeralNotes channelId={id} onOpenMedia={setViewed} />}
        {canSend && <SlashPalette slash={slash} />}
      </View>
      <UploadBar upload={files.upload} />
      <ChannelComposer
        channel={channel}
        myId={myId}
        slash={slash}
        replyTo={replyTo}
        takeReply={takeReply}
        returnReply={returnReply}
        onSent={search.onClose}
        onAttach={files.attach}
        onVoice={files.sendVoice}
      />
      <MediaViewer item={viewed} onClose={() => setViewed(null)} />
    </>
  )
}

const styles = StyleSheet.create({
  messages: { flex: 1, overflow: 'hidden' },
  looking: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  spinner: { padding: 12, borderRadius: 22, backgroundColor: colors.bgTertiary },
})
