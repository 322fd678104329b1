import { Redirect, useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { ActiveCallBar, OngoingCallBanner } from '@/call-ui/CallBars'
import { chatFiles } from '@/chat/files/fileTargets'
import { UploadBar } from '@/chat/files/UploadBar'
import { useFileSending } from '@/chat/files/useFileSending'
import { useMessageList } from '@/chat/list/useMessageList'
import { DeleteDialog } from '@/chat/message-menu/DeleteDialog'
import { ForwardPicker } from '@/chat/message-menu/ForwardPicker'
import { createAlbumTracker } from '@/chat/texts/albumRules'
import type { SearchHit } from '@/core/protocol'
import { t } from '@/i18n/text'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import type { MediaItem } from '@/media/openMediaFrom'
import { MediaViewer } from '@/media/viewer/MediaViewer'
import { useChat } from '@/messaging/chats/chatStore'
import { KeyboardSpace } from '@/ui/fields/KeyboardSpace'
import { FadedView } from '@/ui/motion/FadedView'
import { useHeld } from '@/ui/motion/usePresence'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { ChatComposer } from './ChatComposer'
import { ChatHeader } from './ChatHeader'
import { ChatMessages } from './ChatMessages'
import { ConversationHeader } from './ConversationHeader'
import { SearchBar } from './SearchBar'
import { SearchHits } from './SearchHits'
import { useChatActions } from './useChatActions'
import { type ChatFacts, callConversation, useChatFacts } from './useChatFacts'
import { useChatRows } from './useChatRows'
import { useChatSearch } from './useChatSearch'
import { useChatVisit } from './useChatVisit'
import { useWritingTarget } from './useWritingTarget'

/** The screen of a private chat, a group or the saved messages. */
export function ChatScreen() {
  const { id, name } = useLocalSearchParams<{ id: string; name?: string | string[] }>()
  const chatId = Number(id)
  if (!Number.isSafeInteger(chatId) || chatId <= 0) return <Redirect href="/" />
  // An address that names it twice gives a list.
  return <Chat key={chatId} id={chatId} givenName={typeof name === 'string' ? name : ''} />
}

function Chat({ id, givenName }: { id: number; givenName: string }) {
  const isGone = useChatVisit(id)
  const chat = useHeld(useChatFacts(id, givenName), !isGone)
  const myId = useChat((state) => state.user?.id ?? null)

  const { messages, rows, callPairs } = useChatRows(id, isGone)
  const list = useMessageList({ messages: rows, myId })
  const [albumTracker] = useState(createAlbumTracker)
  const albums = albumTracker.update(list.data, list.keyOf)
  const writing = useWritingTarget(id)
  const actions = useChatActions({ chat, myId, list, albums, writing })
  const search = useChatSearch(id)

  const [target] = useState(() => chatFiles(id))
  const files = useFileSending(target, writing.takeReply)
  const [viewed, setViewed] = useState<MediaItem | null>(null)

  const pickHit = useLatest((hit: SearchHit) => {
    search.close()
    actions.bubble.onJumpTo(hit.id)
  })
  return (
    <View style={styles.screen}>
      <KeyboardSpace hasBarRoom>
        <ConversationHeader
          selection={actions.selection}
          below={
            search.open && (
              <SearchBar search={search} placeholder={t('chat.searchHere')} loading={search.loading} />
            )
          }
        >
          <ChatHeader chat={chat} search={search} onCall={actions.startCall} />
        </ConversationHeader>
        <ActiveCallBar />
        <AudioPlayerBar />
        {hasCalls(chat) && <OngoingCallBanner conversation={callConversation(chat)} />}
        <View style={styles.messages}>
          <FadedView away={search.hits !== null} style={styles.messages}>
            <ChatMessages
              chat={chat}
              myId={myId}
              messages={messages}
              list={list}
              albums={albums}
              callPairs={callPairs}
              acts={actions.bubble}
              onOpenMedia={setViewed}
            />
          </FadedView>
          {search.hits && <SearchHits hits={search.hits} failed={search.failed} onPick={pickHit} />}
        </View>
        <UploadBar upload={files.upload} />
        <ChatComposer
          chat={chat}
          myId={myId}
          writing={writing}
          onSent={search.close}
          onAttach={files.attach}
          onVoice={files.sendVoice}
        />
      </KeyboardSpace>
      <DeleteDialog
        request={actions.deletion}
        onConfirm={actions.confirmDeletion}
        onCancel={actions.cancelDeletion}
      />
      <ForwardPicker message={actions.forwarding} onClose={actions.stopForwarding} />
      <MediaViewer item={viewed} onClose={() => setViewed(null)} />
    </View>
  )
}

const hasCalls = ({ known, isSaved, readOnly }: ChatFacts) => known && !isSaved && !readOnly

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  messages: { flex: 1, overflow: 'hidden' },
})
