import { StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { ForwardMark } from '@/ui/ForwardMark'
import { Icon } from '@/ui/Icon'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { REPORT_REASONS, type ReportReason } from './abuseReportRules'

export function ReportReasons({ onChoose }: { onChoose: (reason: ReportReason) => void }) {
  const side = readingSide()
  return (
    <View style={styles.card}>
      {REPORT_REASONS.map((reason, place) => (
        <PressRow
          key={reason.reason}
          accessibilityRole="button"
          onPress={() => onChoose(reason)}
          style={[styles.row, readingRow(), place > 0 && styles.parted]}
        >
          <Icon name={reason.icon} size={20} color={colors.textSecondary} />
          <AppText side={side} style={styles.text}>
            {t(reason.text)}
          </AppText>
          <ForwardMark />
        </PressRow>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderRadius: 16, backgroundColor: colors.bgTertiary },
  row: { alignItems: 'center', gap: 14, height: 56, paddingHorizontal: 16 },
  parted: { borderTopWidth: 1, borderTopColor: colors.borderSubtle },
  text: { ...textStyles.label, flex: 1, color: colors.textPrimary },
})
