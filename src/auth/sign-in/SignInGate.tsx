import { AuthLink } from '@/auth/AuthButton'
import { type GateProps, type StageHead, useStageExit } from '@/auth/flow/flowKit'
import type { GateStep } from '@/auth/signInRules'
import { t } from '@/i18n/text'
import { ComeBackForm } from './ComeBackForm'
import { TwoFactorForm } from './TwoFactorForm'

export function gateHead({ kind }: GateStep): StageHead {
  if (kind === 'twoFactor') return { title: t('twofa.loginTitle'), sub: t('twofa.loginSub'), hold: true }
  const words =
    kind === 'restore'
      ? { title: t('comeBack.restoreTitle'), sub: t('comeBack.restoreSub') }
      : { title: t('comeBack.reactivateTitle'), sub: t('comeBack.reactivateSub') }
  return { ...words, compact: true, hold: true }
}

/** A further step of one sign-in: a second factor, or the way back into a closed account. */
export function SignInGate({ step, ...rest }: GateProps<GateStep>) {
  const { kit, onDone } = rest
  const leave = useStageExit(kit, onDone)

  return (
    <>
      {step.kind === 'twoFactor' ? (
        <TwoFactorForm step={step} {...rest} />
      ) : (
        <ComeBackForm step={step} {...rest} />
      )}
      <AuthLink label={t('comeBack.notNow')} onPress={leave} />
    </>
  )
}
