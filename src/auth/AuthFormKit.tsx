import { type ReactNode, type Ref, useCallback, useEffect, useState } from 'react'
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { isFa } from '@/i18n/language'
import { localDigits, t, type TextKey } from '@/i18n/text'
import type { AuthOptions } from '@/core/protocol'
import { softKeyboard } from '@/platform/softKeyboard'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { colors, fonts, whiteA } from '@/ui/theme'
import { AuthLink } from './AuthButton'
import { authColors, noteColors, strengthColors } from './authColors'
import { AuthField, AuthLabel } from './AuthField'
import { authStyles, codeStyle, formDir } from './authStyles'
import { secondsLeft } from './signInRules'
import { passwordProblem, ruleText, signupStrength } from './signUpRules'

export { isolate as fsi, isolateLtr as ltr } from '@/i18n/direction'

export type Tone = keyof typeof noteColors

export const toneColor = (tone: Tone): string => noteColors[tone].icon

const toneBox = (tone: Tone) => ({
  backgroundColor: noteColors[tone].fill,
  borderColor: noteColors[tone].edge,
})

const readingRow = () => (isFa() ? styles.rowRtl : styles.row)

interface AuthNoteProps {
  tone: Tone
  icon: IconName
  title?: string
  text: string
  action?: { label: string; onPress: () => void }
}

export function AuthNote({ tone, icon, title, text, action }: AuthNoteProps) {
  const direction = dirStyle(formDir())
  return (
    <View style={[styles.note, readingRow(), toneBox(tone)]}>
      <View style={styles.noteIcon}>
        <Icon name={icon} size={18} color={toneColor(tone)} />
      </View>
      <View style={styles.fill}>
        {title ? <Text style={[styles.noteTitle, direction]}>{title}</Text> : null}
        <Text style={[authStyles.note, direction]}>{text}</Text>
        {action ? (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={action.onPress}>
            <Text style={[styles.noteAction, direction]}>{action.label}</Text>
          </Pressable>
        ) : null}
      </View>
    </View>
  )
}

interface CodeFieldProps {
  value: string
  /** Gets what was typed or pasted as it is. */
  onChange: (text: string) => void
  busy: boolean
  inputRef?: Ref<TextInput>
  focused: boolean
  onFocus: () => void
  onBlur: () => void
  first?: boolean
  label?: string
  /** Whether the code comes by text message, where the system can find it. */
  sms?: boolean
}

export function CodeField(props: CodeFieldProps) {
  const { value, onChange, busy, inputRef, focused, onFocus, onBlur, first, sms = true } = props
  return (
    <>
      <AuthLabel first={first} icon={<Icon name="key" size={15} color={colors.textSecondary} />}>
        {props.label ?? t('auth.codeLabel')}
      </AuthLabel>
      <AuthField
        focused={focused}
        caret={value.length}
        icon={<Icon name="key" size={18} color={colors.textMuted} />}
      >
        <TextInput
          ref={inputRef}
          autoFocus
          value={value}
          onChangeText={onChange}
          onFocus={onFocus}
          onBlur={onBlur}
          blurOnSubmit={softKeyboard.isUsed()}
          editable={!busy}
          maxLength={12}
          keyboardType="number-pad"
          autoComplete={sms ? 'one-time-code' : 'off'}
          textContentType={sms ? 'oneTimeCode' : 'none'}
          placeholder="••••••"
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('auth.codeLength')}
          style={codeStyle()}
        />
      </AuthField>
    </>
  )
}

interface ResendLineProps {
  /** Seconds until a new code may be asked for. */
  wait: number
  onResend: () => void
  disabled?: boolean
}

export function ResendLine({ wait, onResend, disabled }: ResendLineProps) {
  if (wait <= 0)
    return <AuthLink label={t('auth.resend')} color={colors.accent} onPress={onResend} disabled={disabled} />
  return (
    <Text style={[authStyles.muted, styles.wait, dirStyle(formDir())]}>
      {t('auth.resendIn', { s: wait })}
    </Text>
  )
}

interface VerifiedNumberProps {
  phone: string | null | undefined
  onEdit: () => void
}

export function VerifiedNumber({ phone, onEdit }: VerifiedNumberProps) {
  return (
    <View style={[styles.verified, readingRow(), toneBox('green')]}>
      <Icon name="check" size={16} color={toneColor('green')} />
      <Text numberOfLines={1} style={[styles.verifiedPhone, dirStyle('ltr')]}>
        {phone ?? ''}
      </Text>
      <Text style={styles.verifiedTag}>{t('auth.phoneVerified')}</Text>
      <View style={styles.fill} />
      <Pressable accessibilityRole="button" hitSlop={8} onPress={onEdit}>
        <Text style={styles.verifiedEdit}>{t('auth.editPhone')}</Text>
      </Pressable>
    </View>
  )
}

interface ChoiceButtonProps {
  icon: ReactNode
  /** "#rrggbb" */
  tint: string
  title: string
  sub: string
  onPress: () => void
}

export function ChoiceButton({ icon, tint, title, sub, onPress }: ChoiceButtonProps) {
  const direction = dirStyle(formDir())
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [styles.choice, readingRow(), pressed && styles.choicePressed]}
    >
      <View style={[styles.choiceIcon, { backgroundColor: `${tint}1f` }]}>{icon}</View>
      <View style={styles.fill}>
        <Text style={[styles.choiceTitle, direction]}>{title}</Text>
        <Text style={[authStyles.muted, direction]}>{sub}</Text>
      </View>
      <Icon name={isFa() ? 'chevron-left' : 'chevron-right'} size={18} color={colors.textMuted} />
    </Pressable>
  )
}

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
  const direction = dirStyle(formDir())
  if (!password) return hint ? <Text style={[authStyles.muted, styles.hint, direction]}>{hint}</Text> : null
  const level = signupStrength(password)
  const text = LEVELS[level]
  const color = strengthColors[level] ?? strengthColors[0]
  const problem = ruleText(passwordProblem(password, { username: username.trim() }))
  return (
    <View style={styles.meter}>
      <StrengthBars level={level} color={color} />
      <Text style={[authStyles.muted, direction, { color: problem ? authColors.broken : color }]}>
        {problem ?? (text ? t(text) : '')}
      </Text>
    </View>
  )
}

/** How many may still sign up without an invitation. */
export function SignupPlaces({ signup }: { signup: AuthOptions['signup'] | null }) {
  if (!signup || signup.limit == null) return null
  const left = Math.max(0, Number(signup.remaining) || 0)
  if (signup.invitesOnly || left === 0)
    return (
      <AuthNote
        tone="violet"
        icon="gift"
        title={t('auth.invitesOnlyTitle')}
        text={t('auth.invitesOnlyLogin')}
      />
    )
  const share = Math.round((left / Math.max(1, Number(signup.limit))) * 100)
  const direction = dirStyle(formDir())
  return (
    <View style={[styles.places, toneBox('green')]}>
      <View style={[styles.placesHead, readingRow()]}>
        <Icon name="users" size={16} color={toneColor('green')} />
        <Text style={[styles.noteTitle, styles.fill, direction]}>
          {t('auth.placesLeft', { n: localDigits(left) })}
        </Text>
      </View>
      <View style={[styles.placesTrack, readingRow()]}>
        <View style={[styles.placesFill, { width: `${Math.min(100, Math.max(2, share))}%` }]} />
      </View>
      <Text style={[authStyles.muted, direction]}>{t('auth.placesAfter')}</Text>
    </View>
  )
}

/** Whole seconds that tick down to 0. */
export function useCountdown(): { wait: number; start: (seconds: unknown) => void; stop: () => void } {
  const [end, setEnd] = useState(0)
  const [now, setNow] = useState(0)

  const start = useCallback((seconds: unknown) => {
    const present = Date.now()
    setNow(present)
    setEnd(present + Math.max(0, Math.round(Number(seconds) || 0)) * 1000)
  }, [])
  const stop = useCallback(() => setEnd(0), [])

  useEffect(() => {
    if (end <= Date.now()) return
    const timer = setInterval(() => {
      const present = Date.now()
      setNow(present)
      if (present >= end) clearInterval(timer)
    }, 1000)
    return () => clearInterval(timer)
  }, [end])

  return { wait: secondsLeft(end, now), start, stop }
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  rowRtl: { flexDirection: 'row-reverse' },
  fill: { flex: 1, minWidth: 0 },
  note: { gap: 10, marginBottom: 18, padding: 14, borderRadius: 16, borderWidth: 1 },
  noteIcon: { marginTop: 2 },
  noteTitle: { color: colors.textPrimary, fontFamily: fonts.semibold, fontSize: 13.5, lineHeight: 22 },
  noteAction: {
    marginTop: 6,
    color: colors.accent,
    fontFamily: fonts.semibold,
    fontSize: 13,
    lineHeight: 22,
  },
  wait: { paddingVertical: 8, textAlign: 'center' },
  verified: {
    alignItems: 'center',
    gap: 8,
    minHeight: 46,
    paddingHorizontal: 14,
    borderRadius: 14,
    borderWidth: 1,
  },
  verifiedPhone: { color: colors.textPrimary, fontFamily: fonts.semibold, fontSize: 14 },
  verifiedTag: { color: colors.accent, fontFamily: fonts.medium, fontSize: 12 },
  verifiedEdit: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 12.5 },
  choice: {
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    padding: 14,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: authColors.fieldEdge,
    backgroundColor: authColors.field,
  },
  choicePressed: { backgroundColor: whiteA(0.09) },
  choiceIcon: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center', borderRadius: 13 },
  choiceTitle: { color: colors.textPrimary, fontFamily: fonts.semibold, fontSize: 14, lineHeight: 23 },
  hint: { marginTop: 8 },
  meter: { gap: 6, marginTop: 10 },
  bars: { gap: 5 },
  bar: { flex: 1, height: 4, borderRadius: 2 },
  places: { gap: 8, marginBottom: 18, padding: 14, borderRadius: 16, borderWidth: 1 },
  placesHead: { alignItems: 'center', gap: 8 },
  placesTrack: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: authColors.track },
  placesFill: { height: 6, borderRadius: 3, backgroundColor: colors.accent },
})
