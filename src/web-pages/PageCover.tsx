import type { ReactNode } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

interface Props {
  icon: ReactNode
  title: string
  failedText: string
  error: boolean
  slow: boolean
  onRetry: () => void
  onClose: () => void
}

/** Lies over a web page until that has drawn itself. */
export function PageCover({ icon, title, failedText, error, slow, onRetry, onClose }: Props) {
  return (
    <View style={styles.cover}>
      <IconButton
        icon="close"
        label={t('common.back')}
        size={20}
        color={colors.textSecondary}
        onPress={onClose}
        style={styles.close}
      />
      <View style={styles.badge}>{icon}</View>
      <AppText accessibilityRole="header" style={styles.title}>
        {title}
      </AppText>
      {error ? (
        <AppText style={styles.text}>{failedText}</AppText>
      ) : (
        <View style={styles.waiting}>
          <ActivityIndicator color={colors.accent} />
          <AppText style={styles.text}>{slow ? t('status.connecting') : t('common.loading')}</AppText>
        </View>
      )}
      {(error || slow) && (
        <PressScale accessibilityRole="button" pressedOpacity={0.85} onPress={onRetry} style={styles.retry}>
          <Icon name="retry" size={18} color={colors.composerOnAccent} />
          <AppText style={styles.retryText}>{t('common.retry')}</AppText>
        </PressScale>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
    padding: 24,
    backgroundColor: colors.bgPrimary,
  },
  close: {
    position: 'absolute',
    top: 12,
    left: 12,
    width: 38,
    height: 38,
    borderRadius: 19,
    backgroundColor: colors.bgSecondary,
  },
  badge: {
    width: 64,
    height: 64,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  title: { ...textStyles.display, color: colors.textHeading, textAlign: 'center' },
  text: { ...textStyles.body, color: colors.textMuted, textAlign: 'center' },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  retry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 42,
    paddingHorizontal: 18,
    borderRadius: 21,
    backgroundColor: colors.accent,
  },
  retryText: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.composerOnAccent },
})
