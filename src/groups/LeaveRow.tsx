import { StyleSheet } from 'react-native'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

/** The way out of a group, below its members. */
export function LeaveRow({ onPress }: { onPress: () => void }) {
  return (
    <PressRow danger accessibilityRole="button" onPress={onPress} style={styles.leave}>
      <Icon name="logout" size={20} color={colors.danger} />
      <AppText style={styles.leaveText}>{t('info.leaveGroup')}</AppText>
    </PressRow>
  )
}

const styles = StyleSheet.create({
  leave: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    height: 54,
    marginTop: 10,
    marginHorizontal: 8,
    paddingHorizontal: 20,
    borderRadius: 12,
  },
  leaveText: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.danger },
})
