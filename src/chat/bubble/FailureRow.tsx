import { StyleSheet, Text, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

interface FailureRowProps {
  failures: Message[]
  onRetry?: (message: Message) => void
  onDiscard?: (message: Message) => void
}

/** Under a message of the user's own that was not sent: what can be done about it. */
export function FailureRow({ failures, onRetry, onDiscard }: FailureRowProps) {
  const refused = failures.every((message) => message.final)
  const retry = () => failures.filter((message) => !message.final).forEach((message) => onRetry?.(message))
  const discard = () => failures.forEach((message) => onDiscard?.(message))
  return (
    <View style={[styles.row, langDir() === 'rtl' && styles.rtl]}>
      <AppText style={styles.text}>{t(refused ? 'chat.sendRefused' : 'chat.sendFailed')}</AppText>
      {!refused && onRetry && <Action label={t('common.retry')} onPress={retry} style={styles.retry} />}
      {onDiscard && <Action label={t('common.delete')} onPress={discard} style={styles.discard} />}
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
