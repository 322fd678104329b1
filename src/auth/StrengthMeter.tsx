import { StyleSheet, View } from 'react-native'
import { t, type TextKey } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { authColors, strengthColors } from './authColors'
import { authStyles } from './authStyles'
import { passwordProblem, ruleText, signupStrength } from './signUpRules'

const LEVELS: readonly (TextKey | null)[] = [null, 'auth.weak', 'auth.fair', 'auth.strong', 'auth.veryStrong']

/** Four bars, of which the first `level` are lit. */
export function StrengthBars({ level, color }: { level: number; color: string }) {
  return (
    <View style={[styles.bars, readingRow()]}>
      {[1, 2, 3, 4].map((bar) => (
        <View key={bar} style={[styles.bar, { backgroundColor: bar <= level ? color : authColors.track }]} />
      ))}
    </View>
  )
}

interface StrengthMeterProps {
  password: string
  username?: string
  /** Shown until something is typed. */
  hint?: string
}

export function StrengthMeter({ password, username = '', hint }: StrengthMeterProps) {
  if (!password) return hint ? <AppText style={[authStyles.muted, styles.hint]}>{hint}</AppText> : null
  const level = signupStrength(password)
  const text = LEVELS[level]
  const color = strengthColors[level] ?? strengthColors[0]
  const problem = ruleText(passwordProblem(password, { username: username.trim() }))
  return (
    <View style={styles.meter}>
      <StrengthBars level={level} color={color} />
      <AppText style={[authStyles.muted, { color: problem ? authColors.broken : color }]}>
        {problem ?? (text ? t(text) : '')}
      </AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  hint: { marginTop: 8 },
  meter: { gap: 6, marginTop: 10 },
  bars: { gap: 5 },
  bar: { flex: 1, height: 4, borderRadius: 2 },
})
