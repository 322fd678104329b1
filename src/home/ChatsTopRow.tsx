import { memo, type Ref } from 'react'
import { StyleSheet, TextInput, View } from 'react-native'
import { IdleVoiceTop } from '@/call-ui/IdleVoiceControls'
import { detectDirection, dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chatStore'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/PressScale'
import { colors, fonts } from '@/ui/theme'

interface ChatsTopRowProps {
  field: Ref<TextInput>
  typed: string
  onType: (text: string) => void
  onNewGroup: () => void
}

/** New group, and the search field, which also says that the connection is missing. */
export const ChatsTopRow = memo(function ChatsTopRow({ field, typed, onType, onNewGroup }: ChatsTopRowProps) {
  const connected = useChat((state) => state.socketConnected)
  const fromRight = langDir() === 'rtl'
  const placeholder = t(connected ? 'chats.searchPh' : 'status.connecting')
  return (
    <View style={styles.row}>
      <PressScale
        accessibilityRole="button"
        accessibilityLabel={t('chats.newGroup')}
        onPress={onNewGroup}
        style={styles.button}
      >
        <Icon name="plus" size={20} color={colors.textPrimary} />
      </PressScale>
      <View style={[styles.search, fromRight && styles.fromRight]}>
        <Icon name="search" size={17} color={colors.textMuted} />
        <TextInput
          ref={field}
          value={typed}
          onChangeText={onType}
          placeholder={placeholder}
          placeholderTextColor={colors.textMuted}
          cursorColor={colors.accent}
          autoCorrect={false}
          autoCapitalize="none"
          returnKeyType="search"
          style={[styles.field, fromRight && styles.textRight, dirStyle(detectDirection(typed))]}
        />
        {typed !== '' && (
          <PressScale
            accessibilityRole="button"
            accessibilityLabel={t('common.close')}
            hitSlop={10}
            onPress={() => onType('')}
            style={styles.clear}
          >
            <Icon name="close" size={16} color={colors.textMuted} />
          </PressScale>
        )}
      </View>
      <IdleVoiceTop />
    </View>
  )
})

const HEIGHT = 40

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14, paddingTop: 10 },
  button: {
    width: HEIGHT,
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  search: {
    flex: 1,
    minWidth: 0,
    height: HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  field: {
    flex: 1,
    minWidth: 0,
    height: HEIGHT,
    padding: 0,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
    fontSize: 14.5,
  },
  fromRight: { flexDirection: 'row-reverse' },
  textRight: { textAlign: 'right' },
  clear: { width: 24, height: HEIGHT, alignItems: 'center', justifyContent: 'center' },
})
