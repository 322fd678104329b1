import { ActivityIndicator, StyleSheet, View } from 'react-native'
import type { ChatFolder } from '@/i18n/listTexts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { EmptyText } from '@/ui/text/EmptyText'
import { colors } from '@/ui/theme'

interface ChatsEmptyProps {
  folder: ChatFolder
  searched: boolean
  /** Below stands what the search knows of people: whom it has found, or that it still looks for them. */
  tellsOfPeople: boolean
}

/** In place of the rows when there are none. */
export function ChatsEmpty({ folder, searched, tellsOfPeople }: ChatsEmptyProps) {
  const loaded = useChat((state) => state.listLoaded)
  if (tellsOfPeople) return null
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
