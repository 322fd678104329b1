import { type ReactNode, useState } from 'react'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { AuthError } from '@/auth/AuthError'
import { CodeField } from '@/auth/CodeField'
import { ResendLine } from '@/auth/ResendLine'
import { useCodeEntry } from '@/auth/useCodeEntry'
import { useCountdown } from '@/auth/useCountdown'
import type { Challenge } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { t } from '@/i18n/text'
import { type FinishOptions, type FlowKit, useFlowBusy } from './flowKit'

const RESEND_S = 60

interface SentCodeFormProps {
  kit: FlowKit
  opts?: FinishOptions
  challenge: Challenge
  /** Whether the code comes by text message, where the system can find it. */
  sms: boolean
  /** Tells where the code went. */
  children: ReactNode
  /** Gives the text of what went wrong after a right code. */
  onCode: (code: string) => Promise<string | undefined>
  /** Sends another code; null when that failed and was told already. */
  onResend: () => Promise<Challenge | null>
  /** Further ways to get a code, offered when another one may be asked for. */
  others?: readonly { label: string; send: () => Promise<Challenge | null> }[]
  back: { label: string; onPress: () => void }
}

/** Takes the code that was sent, and asks for another one. */
export function SentCodeForm(props: SentCodeFormProps) {
  const { kit, opts, challenge, sms, children, onCode, onResend, others = [], back } = props
  const { busy, run } = useFlowBusy(kit)
  const [error, setError] = useState<string | null>(null)
  const countdown = useCountdown(challenge.resendInS || RESEND_S)
  const entry = useCodeEntry(
    (code) => verify(code),
    () => setError(null),
  )

  const verify = (code: string) =>
    void run(async () => {
      setError(null)
      try {
        setError((await onCode(code)) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure, opts)) return
        setError(kit.errorText(failure))
        entry.askAgain()
      }
    })

  const resend = (send: () => Promise<Challenge | null>) =>
    void run(async () => {
      setError(null)
      try {
        const sent = await send()
        if (!sent) return
        entry.clear()
        countdown.start(sent.resendInS || RESEND_S)
      } catch (failure) {
        if (!kit.mounted()) return
        setError(kit.errorText(failure))
        countdown.start(failure instanceof ApiError ? failure.retryAfterS : 0)
      }
    })

  return (
    <>
      {children}
      <CodeField {...entry.field} first sms={sms} busy={busy} />
      <AuthError text={error} />
      <AuthButton
        label={t('auth.verifyCode')}
        busy={busy}
        disabled={!entry.isWhole}
        onPress={() => verify(entry.code)}
      />
      <ResendLine wait={countdown.wait} disabled={busy} onResend={() => resend(onResend)} />
      {countdown.wait === 0 &&
        others.map(({ label, send }) => (
          <AuthLink key={label} label={label} disabled={busy} onPress={() => resend(send)} />
        ))}
      <AuthLink label={back.label} disabled={busy} onPress={back.onPress} />
    </>
  )
}
