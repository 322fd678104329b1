import { Pressable, StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { DANGER_RIPPLE, pressedBg } from '@/ui/rowFeedback'
import { colors, fonts, textStyles } from '@/ui/theme'

/** The way out of a group, below its members. */
export function LeaveRow({ onPress }: { onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      android_ripple={DANGER_RIPPLE}
      style={({ pressed }) => [styles.leave, { backgroundColor: pressedBg(pressed, DANGER_RIPPLE.color) }]}
    >
      <Icon name="logout" size={20} color={colors.danger} />
      <Text style={[styles.leaveText, dirStyle(langDir())]}>{t('info.leaveGroup')}</Text>
    </Pressable>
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
