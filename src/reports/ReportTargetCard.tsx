import { StyleSheet, Text, View } from 'react-native'
import { isolate, langDir, withNumbersInOrder, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { previewKindKey, type ReportTarget } from './abuseReportRules'

/** Shows what is reported. */
export function ReportTargetCard({ kind, preview, name, username, text }: ReportTarget) {
  const side = langDir() === 'rtl' ? 'right' : 'left'
  return (
    <View style={styles.card}>
      <Text style={[styles.kind, textAt(side, langDir())]}>
        {t(kind === 'user' ? 'abuse.kindAccount' : previewKindKey(preview))}
      </Text>
      <OneLine style={[styles.name, textAt(side, writtenDir(name))]}>
        {username ? `${name}  ${isolate(`@${username}`)}` : name}
      </OneLine>
      {kind === 'message' && text ? (
        <Text numberOfLines={3} style={[styles.text, textAt(side, writtenDir(text))]}>
          {withNumbersInOrder(text)}
        </Text>
      ) : null}
    </View>
  )
}

const styles = StyleSheet.create({
  card: { gap: 3, padding: 16, borderRadius: 16, backgroundColor: colors.bgTertiary },
  kind: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textMuted },
  name: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
  text: { ...textStyles.note, color: colors.textSecondary },
})
