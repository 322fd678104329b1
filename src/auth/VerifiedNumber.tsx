import { Pressable, StyleSheet, Text, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { colors, fonts } from '@/ui/theme'
import { noteColors } from './authColors'
import { authStyles, readingRow, toneBox } from './authStyles'

interface VerifiedNumberProps {
  phone: string | null | undefined
  onEdit: () => void
}

export function VerifiedNumber({ phone, onEdit }: VerifiedNumberProps) {
  return (
    <View style={[styles.box, readingRow(), toneBox('green')]}>
      <Icon name="check" size={16} color={noteColors.green.icon} />
      <Text numberOfLines={1} style={[styles.phone, dirStyle('ltr')]}>
        {phone ?? ''}
      </Text>
      <Text style={styles.tag}>{t('auth.phoneVerified')}</Text>
      <View style={authStyles.fill} />
      <Pressable accessibilityRole="button" hitSlop={8} onPress={onEdit}>
        <Text style={styles.edit}>{t('auth.editPhone')}</Text>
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
    borderRadius: 14,
    borderWidth: 1,
  },
  phone: { color: colors.textPrimary, fontFamily: fonts.semibold, fontSize: 14 },
  tag: { color: colors.accent, fontFamily: fonts.medium, fontSize: 12 },
  edit: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 12.5 },
})
