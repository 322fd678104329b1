import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { cleanCode } from '@/core/accountGate'
import { dirStyle, langDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { FormInput } from '../kit/FormInput'

export const CODE_LENGTH = 6

export const Label = ({ children }: { children: string }) => (
  <Text style={[styles.label, textAt('left', langDir())]}>{children}</Text>
)

export const WordsText = ({ children, warns = false }: { children: string; warns?: boolean }) => (
  <Text style={[styles.words, dirStyle(langDir()), warns && styles.warns]}>{children}</Text>
)

export const ErrorLine = ({ text }: { text: string | null }) =>
  text && (
    <Text accessibilityRole="alert" style={[styles.words, styles.error, dirStyle(langDir())]}>
      {text}
    </Text>
  )

/** A numbered line of what to do. */
export function StepText({ n, children }: { n: number; children: string }) {
  return (
    <View style={langDir() === 'rtl' ? styles.stepRtl : styles.step}>
      <View style={styles.number}>
        <Text style={styles.numberText}>{localDigits(n)}</Text>
      </View>
      <Text style={[styles.words, styles.fill, dirStyle(langDir())]}>{children}</Text>
    </View>
  )
}

interface CodeInputProps {
  value: string
  busy: boolean
  onChange: (code: string) => void
  onGo: () => void
}

/** The six digits that the authenticator shows. */
export const CodeInput = ({ value, busy, onChange, onGo }: CodeInputProps) => (
  <FormInput
    direction="ltr"
    value={value}
    onChangeText={(text) => onChange(cleanCode(text))}
    onSubmitEditing={onGo}
    returnKeyType="go"
    editable={!busy}
    keyboardType="number-pad"
    autoComplete="one-time-code"
    textContentType="oneTimeCode"
    placeholder="••••••"
    accessibilityLabel={t('twofa.code')}
    style={styles.code}
  />
)

export const Stack = ({ children }: { children: ReactNode }) => <View style={styles.stack}>{children}</View>

const styles = StyleSheet.create({
  stack: { gap: 12 },
  label: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 13 },
  words: { color: colors.textSecondary, fontFamily: fonts.regular, fontSize: 13.5, lineHeight: 22 },
  warns: { color: colors.busy },
  error: { color: colors.danger },
  step: { flexDirection: 'row', gap: 10 },
  stepRtl: { flexDirection: 'row-reverse', gap: 10 },
  number: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  numberText: { color: colors.accent, fontFamily: fonts.semibold, fontSize: 12.5 },
  fill: { flex: 1 },
  code: { fontSize: 22, letterSpacing: 8, textAlign: 'center' },
})
