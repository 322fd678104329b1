import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { ChatMenuButton } from '@/chat/chat-menu/ChatMenuButton'
import { HeaderButton } from '@/chat/HeaderButton'
import type { CallType } from '@/core/protocol'
import { t } from '@/i18n/text'
import { FadedView } from '@/ui/FadedView'
import { colors } from '@/ui/theme'
import { ChatTitle } from './ChatTitle'
import { SearchBar } from './SearchBar'
import type { ChatFacts } from './useChatFacts'
import type { ChatSearch } from './useChatSearch'
import { useGoBack } from './useChatVisit'
import type { SelectionFade } from './useSelectionFade'

export const HEADER_HEIGHT = 56

interface ChatHeaderProps {
  chat: ChatFacts
  search: ChatSearch
  /** The selection bar stands in place of the header. */
  covered: boolean
  fade: SelectionFade['headerStyle']
  onCall: (kind: CallType) => void
}

export const ChatHeader = memo(function ChatHeader({ chat, search, covered, fade, onCall }: ChatHeaderProps) {
  const insets = useSafeAreaInsets()
  const goBack = useGoBack()
  const canCall = !chat.isSaved && !chat.readOnly
  return (
    <View style={[styles.header, { paddingTop: insets.top }]}>
      <FadedView away={covered} style={[styles.row, fade]}>
        <HeaderButton icon="back" size={22} label={t('common.back')} onPress={goBack} />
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
      </FadedView>
      {search.open && <SearchBar search={search} />}
    </View>
  )
})

const styles = StyleSheet.create({
  header: {
    backgroundColor: colors.bgSecondary,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderSubtle,
  },
  row: { flexDirection: 'row', alignItems: 'center', height: HEADER_HEIGHT, paddingHorizontal: 4 },
})
