import { useRef, useState } from 'react'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { AuthRow } from '@/auth/AuthRow'
import { type FlowKit, type SignInReply, useFlowBusy, useStageExit } from '@/auth/flow/flowKit'
import { PasswordInput } from '@/auth/PasswordInput'
import { refusalOf } from '@/auth/refusal'
import { passwordProblem, ruleText } from '@/auth/signUpRules'
import { StrengthMeter } from '@/auth/StrengthMeter'
import { ApiError, isUnanswered } from '@/core/service/apiError'
import { endSessionWith, passwordWithToken } from '@/core/service/restClient'
import { profileFields } from '@/core/session/userRecord'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'
import type { PasswordEntry } from './signInFlow'

const NOTICE_MS = 4000

interface NewPasswordProps {
  /** A session that the app has not entered yet. */
  reply: SignInReply
  kit: FlowKit
  onCancel: () => void
  /** The password was saved, but the session knows nothing of it: it leads in by itself. */
  onSaved: (entry: PasswordEntry) => void
}

/** The session as it is once its password was changed. */
function renewed({ token, user }: SignInReply, answer: { token?: string }): SignInReply {
  const { passwordWithoutCurrentS: _, ...kept } = { ...user, ...profileFields(answer), id: user.id }
  return { token: answer.token || token, user: kept }
}

/** Takes a new password in place of a forgotten one, before the account is entered. */
export function NewPassword({ reply, kit, onCancel, onSaved }: NewPasswordProps) {
  const { busy, run } = useFlowBusy(kit)
  const [session, setSession] = useState(reply)
  const [password, setPassword] = useState('')
  const [saved, setSaved] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  /** Sent, and perhaps saved: no answer came. Empty when it may be one of several. */
  const unanswered = useRef<string | null>(null)
  const username = session.user.username ?? ''

  async function save(): Promise<SignInReply> {
    // It was saved, and only the way in failed.
    if (saved === password) return session
    const answer = await passwordWithToken(session.token, session.user.id, password)
    const next = renewed(session, answer)
    if (kit.mounted()) {
      setSession(next)
      setSaved(password)
    }
    return next
  }

  const submit = () =>
    void run(async () => {
      const problem = ruleText(passwordProblem(password, { username }))
      setError(problem)
      if (problem) return
      try {
        const next = await save()
        if (!kit.mounted()) return
        setError((await kit.finish(next, { password, toast: t('auth.newPassSaved') })) ?? null)
      } catch (failure) {
        if (kit.mounted()) failed(failure)
      }
    })

  function failed(failure: unknown): void {
    const sent = unanswered.current
    if (isUnanswered(failure)) unanswered.current = (sent ?? password) === password ? password : ''
    // The right to set one without the old is used up: the password whose answer was lost has been saved.
    const isRefused =
      (failure instanceof ApiError && failure.status === 401) ||
      refusalOf(failure).code === 'current_password_required'
    if (sent === null || !isRefused) return setError(kit.errorText(failure))
    toast(t('auth.newPassSaved'), '✅', NOTICE_MS)
    void endSessionWith(session.token)
    onSaved({ identifier: username, password: sent })
  }

  const skip = () =>
    void run(async () => {
      setError(null)
      setError((await kit.finish(session)) ?? null)
    })

  useStageExit(kit, () => {
    void endSessionWith(session.token)
    onCancel()
  })

  return (
    <>
      <AuthNote tone="green" icon="key" text={t('auth.newPassInfo')} />
      <AuthRow first label={t('auth.password')} icon="lock" value={password}>
        {(input) => (
          <PasswordInput
            {...input}
            autoFocus
            autoComplete="new-password"
            editable={!busy}
            onChangeText={(text) => {
              setError(null)
              setPassword(text)
            }}
            placeholder={t('auth.passwordPh')}
            returnKeyType="go"
            onSubmitEditing={submit}
          />
        )}
      </AuthRow>
      <StrengthMeter password={password} username={username} />
      <AuthError text={error} />
      <AuthButton label={t('auth.newPassSave')} busy={busy} onPress={submit} />
      <AuthLink label={t('auth.newPassSkip')} disabled={busy} onPress={skip} />
    </>
  )
}
