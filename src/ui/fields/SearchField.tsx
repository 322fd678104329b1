import { type Ref, useRef } from 'react'
import { StyleSheet, TextInput, View } from 'react-native'
import { dirStyle, fieldDir, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useKeepFocus } from '@/platform/keyboard/keepFocus'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'

export const SEARCH_HEIGHT = 40

interface SearchFieldProps {
  field?: Ref<TextInput>
  value: string
  onChangeText: (text: string) => void
  placeholder: string
  maxLength?: number
}

/** Its lens stands where the language begins to write. */
export function SearchField({ field, value, onChangeText, placeholder, maxLength }: SearchFieldProps) {
  const fromRight = langDir() === 'rtl'
  const box = useRef<View>(null)
  useKeepFocus(box)
  return (
    <View ref={box} style={[styles.box, readingRow()]}>
      <Icon name="search" size={17} color={colors.textMuted} />
      <TextInput
        ref={field}
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        maxLength={maxLength}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        autoCorrect={false}
        autoCapitalize="none"
        returnKeyType="search"
        blurOnSubmit={softKeyboard.isUsed()}
        style={[styles.field, fromRight && styles.textRight, dirStyle(fieldDir(value))]}
      />
      {value !== '' && (
        <PressScale
          accessibilityRole="button"
          accessibilityLabel={t('common.close')}
          hitSlop={10}
          onPress={() => onChangeText('')}
          style={styles.clear}
        >
          <Icon name="close" size={16} color={colors.textMuted} />
        </PressScale>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    height: SEARCH_HEIGHT,
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  field: {
    ...textStyles.field,
    flex: 1,
    minWidth: 0,
    height: SEARCH_HEIGHT,
    padding: 0,
    color: colors.textPrimary,
  },
  textRight: { textAlign: 'right' },
  clear: { width: 24, height: SEARCH_HEIGHT, alignItems: 'center', justifyContent: 'center' },
})
