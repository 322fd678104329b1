import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { cleanCode } from '@/auth/cleanCode'
import { localDigits, t } from '@/i18n/text'
import { clipboard } from '@/platform/otherApps/clipboard'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { FormInput } from '../kit/FormInput'
import type { TwoFactorFlow } from './useTwoFactor'

export const CODE_LENGTH = 6

export interface StepProps {
  flow: TwoFactorFlow
}

export const WordsText = ({ children, warns = false }: { children: string; warns?: boolean }) => (
  <AppText style={[styles.words, warns && styles.warns]}>{children}</AppText>
)

/** True when it was done: recovery codes that nobody has kept lead nowhere. */
export const copySecret = (text: string): Promise<boolean> =>
  tellOutcome(clipboard.copy(text), { done: t('twofa.copied'), failed: t('twofa.failed') })

interface HeroProps {
  icon: ReactNode
  title: string
  children?: ReactNode
}

export const Hero = ({ icon, title, children }: HeroProps) => (
  <View style={styles.hero}>
    {icon}
    <AppText style={styles.title}>{title}</AppText>
    {children}
  </View>
)

/** A numbered line of what to do. */
export function StepText({ n, children }: { n: number; children: string }) {
  return (
    <View style={[styles.step, readingRow()]}>
      <View style={styles.number}>
        <Text style={styles.numberText}>{localDigits(n)}</Text>
      </View>
      <AppText style={[styles.words, styles.fill]}>{children}</AppText>
    </View>
  )
}

interface CodeInputProps {
  flow: TwoFactorFlow
  value: string
  onChange: (code: string) => void
  onGo: () => void
}

/** The six digits that the authenticator shows. */
export const CodeInput = ({ flow, value, onChange, onGo }: CodeInputProps) => (
  <FormInput
    direction="ltr"
    value={value}
    onChangeText={(text) => {
      onChange(cleanCode(text))
      flow.clearError()
    }}
    onSubmitEditing={onGo}
    returnKeyType="go"
    editable={!flow.busy}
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
  hero: { alignItems: 'center', gap: 8, paddingVertical: 8 },
  title: { ...textStyles.title, color: colors.textHeading },
  stack: { gap: 12 },
  words: { ...textStyles.note, color: colors.textSecondary },
  warns: { color: colors.busy },
  step: { gap: 10 },
  number: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  numberText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  fill: { flex: 1 },
  code: { fontSize: textStyles.display.fontSize, letterSpacing: 8, textAlign: 'center' },
})
