import { useEffect, useRef, useState } from 'react'
import { ActivityIndicator, StyleSheet, Text, type TextInput, View } from 'react-native'
import { usernameChanged } from '@/accounts/sessionWatch'
import { formatDay } from '@/auth/removalRules'
import { useUsernameCheck } from '@/auth/sign-up/useUsernameCheck'
import { cleanUsernameInput, USERNAME_MAX, usernameProblem } from '@/auth/signUpRules'
import { api } from '@/core/api'
import { ApiError } from '@/core/apiError'
import type { User, UsernameState } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { recordOrNull, textOf } from '@/core/unknownValues'
import { dirStyle, isolate, langDir } from '@/i18n/direction'
import { getLang } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { useInFront } from '@/ui/useInFront'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { BusyButton } from '@/ui/BusyButton'
import { Card } from '../kit/Card'
import { FormInput } from '../kit/FormInput'
import { PasswordField } from '../kit/PasswordField'
import { SettingsPage } from '../kit/SettingsPage'
import { isSameName, usernameChangeError, usernameHint, type UsernameHint } from './usernameRules'

const USERNAME_DAYS_DEFAULT = 15

const TONES: Record<UsernameHint['tone'], string> = {
  ok: colors.accent,
  bad: colors.danger,
  muted: colors.textMuted,
}

const dayOf = (iso: string): string => formatDay(new Date(iso), getLang())

/** When a name may be changed, and what that needs; 'failed' leaves a form that sends nothing. */
function useChangeState() {
  const [state, setState] = useState<UsernameState | 'failed' | null>(null)
  useEffect(() => {
    let isHere = true
    api.usernameState().then(
      (answer) => isHere && setState(answer),
      () => isHere && setState('failed'),
    )
    return () => {
      isHere = false
    }
  }, [])
  return [state, setState] as const
}

function TooSoon({ next, days }: { next: string; days: number }) {
  return (
    <Card padded>
      <View style={styles.soon}>
        <Icon name="calendar-clock" size={24} color={colors.busy} />
        <Text style={[styles.warning, dirStyle(langDir())]}>{t('uname.tooSoon', { date: dayOf(next) })}</Text>
        <Text style={[styles.text, dirStyle(langDir())]}>{t('uname.rule', { n: days })}</Text>
      </View>
    </Card>
  )
}

interface FormProps {
  user: User
  /** null while nothing can be sent. */
  state: UsernameState | null
  onTooSoon: (nextChangeAt: string) => void
}

function UsernameForm({ user, state, onTooSoon }: FormProps) {
  const leave = useLeaveScreen()
  const isInFront = useInFront()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [isSending, setSending] = useState(false)
  const passwordField = useRef<TextInput>(null)

  const isSame = isSameName(name, user.username)
  const { check, refuse } = useUsernameCheck(isSame ? '' : name, 'uname.taken')
  const hint = usernameHint(name, user.username, check)
  const needsPassword = state?.passwordNeeded ?? true
  const isNameSound = name !== '' && !isSame && usernameProblem(name) === null && check.state !== 'taken'
  const canSubmit = state !== null && !isSending && isNameSound && (!needsPassword || password !== '')

  function refused(failure: unknown): void {
    const code = failure instanceof ApiError ? failure.code : null
    if (code === 'username_change_too_soon' && failure instanceof ApiError) {
      const next = textOf(recordOrNull(failure.data)?.nextChangeAt)
      if (next) onTooSoon(next)
    }
    if (code === 'username_taken') refuse(t('uname.taken'))
    if (code === 'wrong_password' || code === 'current_password_required') setPassword('')
    setError(usernameChangeError(failure, dayOf) ?? apiErrorText(failure, t('uname.failed')))
    setSending(false)
  }

  async function submit(): Promise<void> {
    if (!canSubmit) return
    const sameSession = sessionGuard()
    setSending(true)
    setError(null)
    try {
      const reply = await api.changeUsername(name, needsPassword ? password : undefined)
      usernameChanged(reply, user.id)
      toast(t('uname.saved', { name: isolate(`@${reply.user?.username ?? name}`) }), '✅')
      if (sameSession() && isInFront()) return leave()
      // Another screen lies above: the user finds an empty form below it.
      setName('')
      setPassword('')
      setSending(false)
    } catch (failure) {
      refused(failure)
    }
  }

  const label = (text: string) => <Text style={[styles.label, textAt('left', langDir())]}>{text}</Text>
  return (
    <>
      <Card padded>
        <View style={styles.form}>
          {label(t('uname.label'))}
          <FormInput
            direction="ltr"
            value={name}
            onChangeText={(text) => {
              setName(cleanUsernameInput(text))
              setError(null)
            }}
            onSubmitEditing={() => (needsPassword ? passwordField.current?.focus() : void submit())}
            returnKeyType={needsPassword ? 'next' : 'go'}
            editable={!isSending}
            placeholder={user.username}
            accessibilityLabel={t('uname.label')}
            maxLength={USERNAME_MAX}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            autoComplete="off"
          />
          <View style={styles.hint} aria-live="polite">
            {hint.tone === 'ok' && <Icon name="check" size={15} color={colors.accent} />}
            <Text style={[styles.text, dirStyle(langDir()), { color: TONES[hint.tone] }]}>{hint.text}</Text>
          </View>
          {needsPassword && (
            <>
              {label(t('account.currentPassword'))}
              <PasswordField
                ref={passwordField}
                value={password}
                onChangeText={(text) => {
                  setPassword(text)
                  setError(null)
                }}
                onSubmitEditing={() => void submit()}
                returnKeyType="go"
                editable={!isSending}
                placeholder="••••••••"
                accessibilityLabel={t('account.currentPassword')}
              />
            </>
          )}
          {error && (
            <Text accessibilityRole="alert" style={[styles.text, styles.error, dirStyle(langDir())]}>
              {error}
            </Text>
          )}
        </View>
      </Card>
      <View style={styles.buttons}>
        <BusyButton
          look="quiet"
          label={t('common.cancel')}
          disabled={isSending}
          onPress={leave}
          style={styles.button}
        />
        <BusyButton
          label={t('uname.save')}
          busy={isSending}
          disabled={!canSubmit}
          onPress={() => void submit()}
          style={styles.button}
        />
      </View>
    </>
  )
}

function Points({ texts }: { texts: readonly string[] }) {
  const row = langDir() === 'rtl' ? styles.pointRtl : styles.point
  return texts.map((text) => (
    <View key={text} style={row}>
      <View style={styles.dot} />
      <Text style={[styles.text, styles.pointText, dirStyle(langDir())]}>{text}</Text>
    </View>
  ))
}

export function UsernameScreen() {
  const user = useChat((state) => state.user)
  const [state, setState] = useChangeState()
  if (!user) return null
  const loaded = state === 'failed' ? null : state
  const days = loaded?.days || USERNAME_DAYS_DEFAULT
  const isTooSoon = loaded && !loaded.mayChange && loaded.nextChangeAt
  return (
    <SettingsPage title={t('uname.title')}>
      <View style={styles.hero}>
        <View style={styles.badge}>
          <Icon name="at" size={28} color={colors.accent} />
        </View>
        <Text numberOfLines={1} style={[styles.handle, dirStyle('ltr')]}>
          @{user.username}
        </Text>
      </View>
      {state === null && <ActivityIndicator color={colors.accent} />}
      {isTooSoon && <TooSoon next={isTooSoon} days={days} />}
      {state !== null && !isTooSoon && (
        <>
          <Card padded>
            <View style={styles.form}>
              <Points texts={[t('uname.p1', { n: days }), t('uname.p2'), t('uname.p3')]} />
            </View>
          </Card>
          <UsernameForm
            key={user.id}
            user={user}
            state={loaded}
            onTooSoon={(nextChangeAt) => loaded && setState({ ...loaded, mayChange: false, nextChangeAt })}
          />
        </>
      )}
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: 8, paddingVertical: 8 },
  badge: {
    width: 60,
    height: 60,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  handle: { maxWidth: '100%', color: colors.textHeading, fontFamily: fonts.bold, fontSize: 18 },
  soon: { alignItems: 'center', gap: 10 },
  warning: {
    color: colors.textPrimary,
    fontFamily: fonts.medium,
    fontSize: 15,
    lineHeight: 24,
    textAlign: 'center',
  },
  text: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 13, lineHeight: 21 },
  form: { gap: 8 },
  label: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 13 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 22 },
  error: { color: colors.danger },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
  point: { flexDirection: 'row', gap: 8 },
  pointRtl: { flexDirection: 'row-reverse', gap: 8 },
  dot: { width: 5, height: 5, marginTop: 8, borderRadius: 3, backgroundColor: colors.accent },
  pointText: { flex: 1 },
})
