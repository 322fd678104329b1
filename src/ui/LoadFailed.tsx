import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from './theme'

interface LoadFailedProps {
  text: string
  onRetry: () => void
  style?: StyleProp<ViewStyle>
}

/** Stands where something did not come, and asks for it again. */
export function LoadFailed({ text, onRetry, style }: LoadFailedProps) {
  return (
    <View style={[styles.place, style]}>
      <AppText style={styles.text}>{text}</AppText>
      <PressScale accessibilityRole="button" onPress={onRetry} style={styles.retry}>
        <AppText style={styles.retryText}>{t('common.retry')}</AppText>
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', gap: 14, paddingVertical: 28, paddingHorizontal: 32 },
  text: { ...textStyles.body, color: colors.textMuted, textAlign: 'center' },
  retry: {
    height: 38,
    justifyContent: 'center',
    paddingHorizontal: 20,
    borderRadius: 19,
    backgroundColor: colors.accentSoft,
  },
  retryText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
})
