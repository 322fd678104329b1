import { StyleSheet, View } from 'react-native'
import { authStyles } from '@/auth/authStyles'
import type { RemovalMode } from '@/auth/removalRules'
import { t, type TextKey } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

interface Section {
  heading: TextKey
  points: readonly TextKey[]
  /** What cannot be undone. */
  final?: boolean
}

const SECTIONS: Readonly<Record<RemovalMode, readonly Section[]>> = {
  disable: [
    {
      heading: 'removal.whatHappens',
      points: ['removal.disableP1', 'removal.disableP2', 'removal.disableP3', 'removal.disableP4'],
    },
  ],
  delete: [
    { heading: 'removal.deleteNow', points: ['removal.deleteNowP1', 'removal.deleteNowP2'] },
    {
      heading: 'removal.deleteLater',
      points: [
        'removal.deleteLaterP1',
        'removal.deleteLaterP2',
        'removal.deleteLaterP3',
        'removal.deleteLaterP4',
      ],
      final: true,
    },
  ],
}

/** What becomes of an account that is disabled or deleted. */
export function RemovalFacts({ mode, graceDays }: { mode: RemovalMode; graceDays: number }) {
  const days = { n: graceDays }
  return (
    <View style={styles.card}>
      {SECTIONS[mode].map(({ heading, points, final }) => (
        <View key={heading} style={styles.section}>
          <AppText style={[styles.heading, final && styles.final]}>{t(heading, days)}</AppText>
          {points.map((point) => (
            <View key={point} style={[styles.point, readingRow()]}>
              <View style={[styles.dot, final && styles.finalDot]} />
              <AppText style={[authStyles.note, authStyles.fill]}>{t(point, days)}</AppText>
            </View>
          ))}
        </View>
      ))}
      {mode === 'delete' && <AppText style={authStyles.muted}>{t('removal.deleteStays')}</AppText>}
    </View>
  )
}

const styles = StyleSheet.create({
  card: { gap: 16, padding: 16, borderRadius: 16, backgroundColor: colors.bgTertiary },
  section: { gap: 6 },
  heading: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
  final: { color: colors.danger },
  point: { gap: 10 },
  dot: { width: 5, height: 5, marginTop: 9, borderRadius: 2.5, backgroundColor: colors.textMuted },
  finalDot: { backgroundColor: colors.danger },
})
