import { useCallback, useEffect, useState } from 'react'
import { refusalOf } from '@/auth/refusal'
import type { RecoveryCodes, TwoFactor } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { SecondFactor } from '@/core/service/apiAccount'
import { isUnanswered } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useIsHere } from '@/ui/useIsHere'
import { useLatest } from '@/ui/useLatest'
import type { TwoFactorStep } from './twoFactorRules'

const STATUS: TwoFactorStep = { kind: 'status' }

/** Users whose recovery codes were lost on their way, or came when the screen had been left. */
const codesUnseen = new Set<number>()

/** The way through turning two-step sign-in on and off. */
export function useTwoFactor() {
  const [userId] = useState(() => useChat.getState().user?.id ?? 0)
  const [status, setStatus] = useState<TwoFactor | 'failed' | null>(null)
  const [step, setStep] = useState<TwoFactorStep>(STATUS)
  const { busy, run: runAlone } = useBusy()
  const [error, setError] = useState<string | null>(null)
  const isHere = useIsHere()

  const enter = useCallback((next: TwoFactorStep) => {
    setError(null)
    setStep(next)
  }, [])
  const load = useLatest(async () => {
    try {
      const answer = await api.twoFactorStatus()
      setStatus(answer)
      if (!isHere()) return
      if (step.kind === 'disable' && !answer.enabled) {
        toast(t('twofa.turnedOff'))
        enter(STATUS)
      }
      if (step.kind !== 'renew' && answer.enabled && codesUnseen.has(userId)) {
        toast(t('twofa.turnedOn'))
        enter({ kind: 'renew' })
      }
    } catch {
      setStatus('failed')
    }
  })
  useEffect(() => void load(), [load])
  const retry = () => {
    setStatus(null)
    void load()
  }

  const run = (request: () => Promise<() => void>) =>
    runAlone(async () => {
      setError(null)
      const isCurrent = sessionGuard()
      try {
        const apply = await request()
        if (isCurrent()) apply()
      } catch (failure) {
        setError(apiErrorText(failure, t('twofa.failed')))
        // It may be done, and only the answer lost.
        if (isUnanswered(failure)) await load()
      }
    })

  /** Asks for a key; the service may want the password first, or have one in use already. */
  async function askForKey(password: string | undefined, expired: boolean): Promise<() => void> {
    try {
      const { secret, uri } = await api.twoFactorSetup(password)
      return () => enter({ kind: 'scan', secret, uri, expired })
    } catch (failure) {
      const { code } = refusalOf(failure)
      if (code === 'reauth_required' && !password) return () => enter({ kind: 'password', expired })
      if (code !== 'two_factor_on') throw failure
      return () => {
        enter(STATUS)
        void load()
      }
    }
  }

  async function askForCodes(
    asking: Promise<RecoveryCodes>,
    done: 'twofa.turnedOn' | 'twofa.newCodes',
  ): Promise<() => void> {
    try {
      const { recoveryCodes: codes, recoveryCodesLeft } = await asking
      codesUnseen.add(userId)
      return () => {
        if (isHere()) codesUnseen.delete(userId)
        setStatus({ available: true, enabled: true, recoveryCodesLeft })
        enter({ kind: 'codes', codes, done })
      }
    } catch (failure) {
      if (isUnanswered(failure)) codesUnseen.add(userId)
      throw failure
    }
  }

  return {
    status,
    step,
    busy,
    error,
    retry,
    enter,
    clearError: () => setError(null),
    setup: (password?: string) =>
      void run(() => askForKey(password, step.kind === 'password' && step.expired)),
    enable: (code: string) =>
      void run(async () => {
        try {
          return await askForCodes(api.twoFactorEnable(code), 'twofa.turnedOn')
        } catch (failure) {
          if (refusalOf(failure).code === 'setup_expired') return askForKey(undefined, true)
          throw failure
        }
      }),
    renew: (code: string) => void run(() => askForCodes(api.twoFactorRecoveryCodes(code), 'twofa.newCodes')),
    disable: (password: string, factor: SecondFactor) =>
      void run(async () => {
        const answer = await api.twoFactorDisable(password, factor)
        return () => {
          setStatus(answer)
          enter(STATUS)
          toast(t('twofa.turnedOff'))
        }
      }),
  }
}

export type TwoFactorFlow = ReturnType<typeof useTwoFactor>
