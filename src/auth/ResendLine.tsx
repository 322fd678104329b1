import { StyleSheet, Text } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { colors } from '@/ui/theme'
import { AuthLink } from './AuthButton'
import { authStyles, formDir } from './authStyles'

interface ResendLineProps {
  /** Seconds until a new code may be asked for. */
  wait: number
  onResend: () => void
  disabled?: boolean
}

export function ResendLine({ wait, onResend, disabled }: ResendLineProps) {
  if (wait <= 0)
    return <AuthLink label={t('auth.resend')} color={colors.accent} onPress={onResend} disabled={disabled} />
  return (
    <Text style={[authStyles.muted, styles.wait, dirStyle(formDir())]}>
      {t('auth.resendIn', { s: wait })}
    </Text>
  )
}

const styles = StyleSheet.create({
  wait: { paddingVertical: 8, textAlign: 'center' },
})
