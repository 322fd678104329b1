import { memo } from 'react'
import { ChatMenuButton } from '@/chat/chat-menu/ChatMenuButton'
import { HeaderButton } from '@/chat/HeaderButton'
import type { CallType } from '@/core/protocol'
import { t } from '@/i18n/text'
import { leaveScreen } from '@/ui/leaveScreen'
import { ChatTitle } from './ChatTitle'
import type { ChatFacts } from './useChatFacts'
import type { ChatSearch } from './useChatSearch'

interface ChatHeaderProps {
  chat: ChatFacts
  search: ChatSearch
  onCall: (kind: CallType) => void
}

export const ChatHeader = memo(function ChatHeader({ chat, search, onCall }: ChatHeaderProps) {
  const canCall = !chat.isSaved && !chat.readOnly
  return (
    <>
      <HeaderButton icon="back" size={22} label={t('common.back')} onPress={leaveScreen} />
      <ChatTitle chat={chat} />
      {canCall && (
        <>
          <HeaderButton icon="phone" label={t('call.start')} onPress={() => onCall('audio')} />
          <HeaderButton icon="video" label={t('chat.videoCall')} onPress={() => onCall('video')} />
        </>
      )}
      <HeaderButton
        icon="search"
        label={t('chat.searchMessages')}
        active={search.open}
        onPress={search.toggle}
      />
      {chat.known && <ChatMenuButton id={chat.id} />}
    </>
  )
})
