import { ActivityIndicator, StyleSheet, View } from 'react-native'
import type { ChatFolder } from '@/i18n/listTexts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { EmptyText } from '@/ui/text/EmptyText'
import { colors } from '@/ui/theme'

interface ChatsEmptyProps {
  folder: ChatFolder
  searched: boolean
}

/** In place of the rows when there are none. */
export function ChatsEmpty({ folder, searched }: ChatsEmptyProps) {
  const loaded = useChat((state) => state.listLoaded)
  const reason = searched ? 'chat.noResults' : folder === 'unread' ? 'chats.emptyUnread' : 'chats.empty'
  return (
    <View style={styles.area}>
      {loaded ? <EmptyText>{t(reason)}</EmptyText> : <ActivityIndicator color={colors.accent} />}
    </View>
  )
}

const styles = StyleSheet.create({
  area: { flexGrow: 1, alignItems: 'center', paddingTop: 44 },
})
