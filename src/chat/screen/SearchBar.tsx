import { ActivityIndicator, StyleSheet, TextInput } from 'react-native'
import { HeaderButton } from '@/chat/HeaderButton'
import { dirStyle, fieldDir, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { colors, textStyles } from '@/ui/theme'
import type { ChatSearch } from './useChatSearch'

interface SearchBarProps {
  search: Pick<ChatSearch, 'text' | 'setText' | 'close'>
  placeholder: string
  /** For screen readers; the placeholder when left out. */
  label?: string
  maxLength?: number
  loading?: boolean
}

export function SearchBar({ search, placeholder, label, maxLength, loading = false }: SearchBarProps) {
  const { text, setText, close } = search
  return (
    <Moving entering={swapIn} style={[styles.bar, langDir() === 'rtl' && styles.fromRight]}>
      <Icon name="search" size={17} color={colors.textMuted} />
      <TextInput
        autoFocus
        value={text}
        onChangeText={setText}
        maxLength={maxLength}
        accessibilityLabel={label}
        placeholder={placeholder}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        returnKeyType="search"
        blurOnSubmit={softKeyboard.isUsed()}
        autoCorrect={false}
        style={[styles.field, dirStyle(fieldDir(text))]}
      />
      {loading && <ActivityIndicator size="small" color={colors.accent} />}
      <HeaderButton icon="close" size={18} label={t('common.close')} onPress={close} />
    </Moving>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 40,
    marginHorizontal: 10,
    marginBottom: 8,
    paddingLeft: 12,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  fromRight: { flexDirection: 'row-reverse', paddingLeft: 0, paddingRight: 12 },
  field: { ...textStyles.field, flex: 1, minWidth: 0, height: 40, padding: 0, color: colors.textPrimary },
})
