import { StyleSheet, Text, View } from 'react-native'
import { previewKindKey, type ReportTarget } from '@/auth/abuseReportRules'
import { isolate, langDir, withNumbersInOrder, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts } from '@/ui/theme'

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
  kind: { color: colors.textMuted, fontFamily: fonts.medium, fontSize: 12, lineHeight: 20 },
  name: { color: colors.textHeading, fontFamily: fonts.semibold, fontSize: 15, lineHeight: 25 },
  text: { color: colors.textSecondary, fontFamily: fonts.regular, fontSize: 13.5, lineHeight: 23 },
})
