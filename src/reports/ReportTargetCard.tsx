import { StyleSheet, View } from 'react-native'
import { isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingSide, textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { previewKindKey, type ReportTarget } from './abuseReportRules'

/** Shows what is reported. */
export function ReportTargetCard({ kind, preview, name, username, text }: ReportTarget) {
  const side = readingSide()
  return (
    <View style={styles.card}>
      <AppText side={side} style={styles.kind}>
        {t(kind === 'user' ? 'abuse.kindAccount' : previewKindKey(preview))}
      </AppText>
      <OneLine style={[styles.name, textAt(side, writtenDir(name))]}>
        {username ? `${name}  ${isolate(`@${username}`)}` : name}
      </OneLine>
      {kind === 'message' && text ? (
        <WrittenText numberOfLines={3} side={side} style={styles.text}>
          {text}
        </WrittenText>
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
