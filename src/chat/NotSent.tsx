import { StyleSheet, Text, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

interface NotSentProps {
  /** Refused for good. */
  isFinal?: boolean
  onRetry?: () => void
  onDiscard?: () => void
}

/** Says that something was not sent, and what can be done about it. */
export function NotSent({ isFinal = false, onRetry, onDiscard }: NotSentProps) {
  return (
    <View style={[styles.row, langDir() === 'rtl' && styles.rtl]}>
      <AppText style={styles.text}>{t(isFinal ? 'chat.sendRefused' : 'chat.sendFailed')}</AppText>
      {!isFinal && onRetry && <Action label={t('common.retry')} onPress={onRetry} style={styles.retry} />}
      {onDiscard && <Action label={t('common.delete')} onPress={onDiscard} style={styles.discard} />}
    </View>
  )
}

function Action({ label, onPress, style }: { label: string; onPress: () => void; style: object }) {
  return (
    <Text accessibilityRole="button" suppressHighlighting onPress={onPress} style={[styles.action, style]}>
      {label}
    </Text>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', marginTop: 2 },
  rtl: { flexDirection: 'row-reverse', justifyContent: 'flex-start' },
  text: { ...textStyles.tiny, fontFamily: fonts.regular, paddingVertical: 4, color: colors.danger },
  // Padding in place of a hit slop, which a text has none of in a browser.
  action: {
    ...textStyles.tiny,
    paddingVertical: 4,
    paddingHorizontal: 8,
    color: colors.danger,
    textDecorationLine: 'underline',
  },
  retry: { fontFamily: fonts.bold },
  discard: { fontFamily: fonts.regular, opacity: 0.8 },
})
