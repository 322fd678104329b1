import { Pressable, StyleSheet, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { noteColors } from './authColors'
import { authStyles, toneBox } from './authStyles'

interface VerifiedNumberProps {
  phone: string | null | undefined
  onEdit: () => void
}

export function VerifiedNumber({ phone, onEdit }: VerifiedNumberProps) {
  return (
    <View style={[styles.box, readingRow(), toneBox('green')]}>
      <Icon name="check" size={16} color={noteColors.green.icon} />
      <View style={[authStyles.fill, readingRow(), styles.number]}>
        <OneLine style={[styles.phone, dirStyle('ltr')]}>{phone ?? ''}</OneLine>
        <AppText style={styles.tag}>{t('auth.phoneVerified')}</AppText>
      </View>
      <Pressable accessibilityRole="button" hitSlop={8} onPress={onEdit}>
        <AppText style={styles.edit}>{t('auth.editPhone')}</AppText>
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    gap: 8,
    minHeight: 46,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 14,
    borderWidth: 1,
  },
  // On a narrow screen the word stands below the number.
  number: { flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
  phone: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textPrimary },
  tag: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.accent },
  edit: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
