import { memo, type Ref } from 'react'
import { StyleSheet, type TextInput, View } from 'react-native'
import { IdleVoiceTop } from '@/call-ui/IdleVoiceControls'
import { useHomeChat } from '@/home/useHomeChat'
import { t } from '@/i18n/text'
import { SEARCH_HEIGHT, SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { colors } from '@/ui/theme'

interface ChatsTopRowProps {
  field: Ref<TextInput>
  typed: string
  onType: (text: string) => void
  onNewGroup: () => void
}

/** New group, and the search field, which also tells when there is no connection. */
export const ChatsTopRow = memo(function ChatsTopRow({ field, typed, onType, onNewGroup }: ChatsTopRowProps) {
  const connected = useHomeChat((state) => state.socketConnected)
  return (
    <View style={styles.row}>
      <IconButton
        icon="plus"
        label={t('chats.newGroup')}
        size={20}
        color={colors.textPrimary}
        onPress={onNewGroup}
        style={styles.button}
      />
      <SearchField
        field={field}
        value={typed}
        onChangeText={onType}
        placeholder={t(connected ? 'chats.searchPh' : 'status.connecting')}
      />
      <IdleVoiceTop />
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14, paddingTop: 10 },
  button: {
    width: SEARCH_HEIGHT,
    height: SEARCH_HEIGHT,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
})
