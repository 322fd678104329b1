import { useState } from 'react'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { useAuthOptions } from '@/auth/flow/authOptions'
import { type FlowKit, type StageHead, useFlowBusy, useStageExit, useStageHead } from '@/auth/flow/flowKit'
import { refusalOf } from '@/auth/refusal'
import { SignupPlaces } from '@/auth/SignupPlaces'
import type { AuthOptions } from '@/core/protocol'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { AccountFields } from './AccountFields'
import { type AccountForm, heardForm } from './useAccountForm'

interface PasswordSignupProps {
  options: AuthOptions
  account: AccountForm
  kit: FlowKit
  onHead: (head: StageHead) => void
  onExit: () => void
}

/** Makes an account with a name and a password alone, where no codes can be texted. */
export function PasswordSignup({ options, account, kit, onHead, onExit }: PasswordSignupProps) {
  const { busy, run } = useFlowBusy(kit)
  const [message, setMessage] = useState<string | null>(null)
  const form = heardForm(account, () => setMessage(null))
  useStageHead(onHead, { title: t('auth.registerTitle'), sub: t('auth.registerSub') })

  const create = () =>
    void run(async () => {
      setMessage(null)
      if (!form.mayBeSent()) return
      const { password } = form
      try {
        const reply = await form.register()
        setMessage((await kit.finish(reply, { password, toast: t('auth.registered') })) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure)) return
        // The service asks for a number by now; the way to give one may just have opened.
        if (refusalOf(failure).code === 'phone_required') void useAuthOptions.getState().refresh()
        const text = kit.errorText(failure)
        if (!form.takeRefusal(failure, text)) setMessage(text)
      }
    })

  const leave = useStageExit(kit, onExit)

  return (
    <>
      <SignupPlaces signup={options.signup} />
      <AccountFields
        form={form}
        busy={busy}
        nameLabel={`${t('auth.displayName')} ${t('auth.optional')}`}
        namePh={t('auth.displayNamePh')}
        onSubmit={create}
      />
      <AuthError text={message} />
      <AuthButton
        label={t('auth.createBtn')}
        icon={<Icon name="user-plus" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={create}
      />
      <AuthLink label={t('auth.loginLink')} disabled={busy} onPress={leave} />
    </>
  )
}
