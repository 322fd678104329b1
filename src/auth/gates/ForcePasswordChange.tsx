import { useLayoutEffect, useRef, useState } from 'react'
import { StyleSheet, type TextInput, View } from 'react-native'
import { changePassword, refreshQuietly } from '@/accounts/accountRecord'
import { AuthButton, AuthSignOut } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { AuthScreen } from '@/auth/frame/AuthScreen'
import { PasswordInput } from '@/auth/PasswordInput'
import { StrengthBars } from '@/auth/StrengthMeter'
import { LIMITS } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { formErrorText } from '@/core/service/serverErrorText'
import { takeTempPassword } from '@/core/session/tempPassword'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { Reveal } from '@/ui/motion/Reveal'
import { useHeld } from '@/ui/motion/usePresence'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { passwordStrength } from './passwordStrength'

const EMPTY = { temporary: '', fresh: '', repeated: '' }

type FieldName = keyof typeof EMPTY
const FIELD_NAMES = ['temporary', 'fresh', 'repeated'] as const satisfies FieldName[]

/** Replaces a password that an administrator gave. */
export function ForcePasswordChange() {
  const [held, setHeld] = useState<string | null>()
  // It can be taken once only, and a development build runs effects and renders twice.
  useLayoutEffect(() => {
    const password = takeTempPassword()
    setHeld((known) => known ?? password)
  }, [])
  if (held === undefined) return null
  return <NewPasswordScreen held={held} onForget={() => setHeld(null)} />
}

interface NewPasswordScreenProps {
  /** The temporary password, when the user has just signed in with it. */
  held: string | null
  onForget: () => void
}

function NewPasswordScreen({ held, onForget }: NewPasswordScreenProps) {
  const present = useChat(({ user }) => user?.displayName || user?.username)
  // Once signed out, the screen fades out as it was.
  const name = useHeld(present, present !== undefined)
  const [texts, setTexts] = useState(EMPTY)
  const [visible, setVisible] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const { busy, run } = useBusy()
  const current = held ?? texts.temporary
  const inputs = useRef<Partial<Record<FieldName, TextInput | null>>>({})

  function problem(): string | null {
    if (!current) return t('account.tempPasswordNeeded')
    if (texts.fresh.length < LIMITS.passwordMin) return t('account.passwordTooShort')
    if (texts.fresh !== texts.repeated) return t('account.passwordsDiffer')
    return texts.fresh === current ? t('account.sameAsTemp') : null
  }

  const save = () =>
    run(async () => {
      const found = problem()
      setError(found)
      if (found) return false
      try {
        await changePassword(current, texts.fresh)
        toast(t('account.passwordSaved'), '🔒')
        return true
      } catch (failure) {
        if (held && failure instanceof ApiError && failure.status === 400) onForget()
        setError(formErrorText(failure))
        // It may be saved, and only the answer lost: then the gate is open.
        void refreshQuietly()
        return false
      }
    })

  function submit(): void {
    const empty = FIELD_NAMES.find((name) => inputs.current[name] && !texts[name])
    if (empty) inputs.current[empty]?.focus()
    else void save()
  }

  const field = (name: FieldName, label: string, icon: IconName, first = false) => (
    <AuthRow first={first} label={label} icon={icon} value={texts[name]}>
      {(input) => (
        <PasswordInput
          {...input}
          ref={(view) => {
            inputs.current[name] = view
          }}
          onChangeText={(text) => setTexts((before) => ({ ...before, [name]: text }))}
          onSubmitEditing={submit}
          {...(name === 'repeated'
            ? { returnKeyType: 'go' }
            : { returnKeyType: 'next', blurOnSubmit: false })}
          visible={visible}
          onVisibleChange={setVisible}
          autoFocus={first}
          maxLength={LIMITS.password}
          autoComplete={name === 'temporary' ? 'current-password' : 'new-password'}
          placeholder={name === 'temporary' ? 'xxxx-xxxx-xxxx' : '••••••••'}
        />
      )}
    </AuthRow>
  )

  return (
    <AuthScreen
      compact
      mascot
      title={t('account.mustChangeTitle')}
      sub={t('account.mustChangeSub', { name: isolate(name) })}
      langSwitchHidden={held !== null}
      footer={<AuthSignOut onPress={() => void useChat.getState().logout()} />}
    >
      {held === null && field('temporary', t('account.tempPassword'), 'key', true)}
      {field('fresh', t('account.newPassword'), 'lock', held !== null)}
      <Strength password={texts.fresh} />
      {field('repeated', t('account.repeatPassword'), 'shield')}
      <AuthError text={error} />
      <AuthButton
        label={t('account.saveNewPassword')}
        icon={<Icon name="shield-check" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={() => void save()}
      />
    </AuthScreen>
  )
}

const STRENGTHS = [
  { text: 'account.strengthWeak', color: colors.danger },
  { text: 'account.strengthFair', color: authColors.amber },
  { text: 'account.strengthGood', color: colors.accent },
  { text: 'account.strengthStrong', color: colors.success },
] as const

function Strength({ password }: { password: string }) {
  const level = passwordStrength(password)
  const { text, color } = STRENGTHS[level - 1] ?? STRENGTHS[0]
  return (
    <Reveal grows visible={level > 0}>
      <View accessibilityLiveRegion="polite" style={[styles.strength, readingRow()]}>
        <AppText style={[styles.level, { color }]}>{t(text)}</AppText>
        <View style={styles.bars}>
          <StrengthBars level={level} color={color} />
        </View>
      </View>
    </Reveal>
  )
}

const styles = StyleSheet.create({
  strength: { alignItems: 'center', gap: 10, marginTop: 10 },
  level: { ...textStyles.hint, fontFamily: fonts.medium, minWidth: 40 },
  bars: { flex: 1 },
})
