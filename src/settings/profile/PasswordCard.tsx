import { useEffect, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { changePassword } from '@/accounts/accountRecord'
import { refusalOf } from '@/auth/refusal'
import { LIMITS } from '@/core/protocol'
import { isUnanswered } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t, type TextKey } from '@/i18n/text'
import { FormView } from '@/platform/views/FormView'
import { BusyButton } from '@/ui/BusyButton'
import { toast } from '@/ui/toast/toast'
import { Card } from '../kit/Card'
import { PasswordField } from '../kit/PasswordField'
import { useProfileJob } from './useProfileJob'

interface Passwords {
  current: string
  next: string
  again: string
}

const NONE: Passwords = { current: '', next: '', again: '' }

const FIELDS = [
  {
    name: 'current',
    label: 'account.currentPassword',
    hint: 'account.currentPassword',
    fill: 'current-password',
  },
  { name: 'next', label: 'profile.newPassword', hint: 'profile.newPasswordPh', fill: 'new-password' },
  { name: 'again', label: 'profile.confirmPassword', hint: 'profile.confirmPassword', fill: 'new-password' },
] as const satisfies { name: keyof Passwords; label: TextKey; hint: TextKey; fill: string }[]

function problemOf({ current, next, again }: Passwords): TextKey | null {
  if (!current) return 'account.passwordNeeded'
  if (next.length < LIMITS.passwordMin) return 'profile.passwordShort'
  return next === again ? null : 'profile.passwordMismatch'
}

interface PasswordCardProps {
  /** Whether leaving now would lose something that was typed. */
  onTyped: (isTyped: boolean) => void
}

export function PasswordCard({ onTyped }: PasswordCardProps) {
  const [texts, setTexts] = useState(NONE)
  const [areShown, setShown] = useState(false)
  /** Sent without an answer: the password may be this one by now. */
  const unanswered = useRef<string | null>(null)
  const { busy, run } = useProfileJob((error) => {
    const mayBeSaved = refusalOf(error).code === 'wrong_password' && unanswered.current === texts.next
    if (isUnanswered(error)) unanswered.current = texts.next
    return mayBeSaved ? t('profile.passwordMaybeSaved') : apiErrorText(error, t('profile.saveError'))
  })
  const isTyped = !busy && Object.values(texts).some(Boolean)
  useEffect(() => onTyped(isTyped), [isTyped, onTyped])

  const change = () => {
    const problem = problemOf(texts)
    if (problem) return toast(t(problem))
    void run(async (say) => {
      await changePassword(texts.current, texts.next)
      setTexts(NONE)
      say(t('profile.passwordChanged'), '🔒')
    })
  }

  return (
    <Card title={t('profile.changePassword')} padded>
      <FormView style={styles.form}>
        {FIELDS.map(({ name, label, hint, fill }) => (
          <PasswordField
            key={name}
            visible={areShown}
            onVisibleChange={setShown}
            value={texts[name]}
            onChangeText={(text) => setTexts((held) => ({ ...held, [name]: text }))}
            editable={!busy}
            placeholder={t(hint)}
            accessibilityLabel={t(label)}
            autoComplete={fill}
            {...(name === 'again' && { returnKeyType: 'go', onSubmitEditing: change })}
          />
        ))}
        <BusyButton
          label={t('profile.changePassword')}
          busy={busy}
          disabled={!Object.values(texts).every(Boolean)}
          onPress={change}
        />
      </FormView>
    </Card>
  )
}

const styles = StyleSheet.create({
  form: { gap: 10 },
})
