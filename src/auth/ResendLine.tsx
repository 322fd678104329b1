import { StyleSheet } from 'react-native'
import { t } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { colors } from '@/ui/theme'
import { AuthLink } from './AuthButton'
import { authStyles } from './authStyles'

interface ResendLineProps {
  /** Seconds until a new code may be asked for. */
  wait: number
  onResend: () => void
  disabled?: boolean
}

export function ResendLine({ wait, onResend, disabled }: ResendLineProps) {
  if (wait <= 0)
    return <AuthLink label={t('auth.resend')} color={colors.accent} onPress={onResend} disabled={disabled} />
  return <AppText style={[authStyles.muted, styles.wait]}>{t('auth.resendIn', { s: wait })}</AppText>
}

const styles = StyleSheet.create({
  wait: { paddingVertical: 8, textAlign: 'center' },
})
