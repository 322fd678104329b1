import { useCallback, useEffect, useState } from 'react'
import { refusalOf } from '@/auth/refusal'
import type { TwoFactor } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { SecondFactor } from '@/core/service/apiAccount'
import { isUnanswered } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useIsHere } from '@/ui/useIsHere'
import type { TwoFactorStep } from './twoFactorRules'

const STATUS: TwoFactorStep = { kind: 'status' }

/** The answer with the recovery codes was lost, or the screen had been left when it came. */
let areCodesUnseen = false
followSession({ end: () => void (areCodesUnseen = false) })

/** The way through turning two-step sign-in on and off. */
export function useTwoFactor() {
  const [status, setStatus] = useState<TwoFactor | 'failed' | null>(null)
  const [step, setStep] = useState<TwoFactorStep>(STATUS)
  const { busy, run: runAlone } = useBusy()
  const [error, setError] = useState<string | null>(null)
  const isHere = useIsHere()

  const enter = useCallback((next: TwoFactorStep) => {
    setError(null)
    setStep(next)
  }, [])
  const load = useCallback(async () => {
    try {
      const answer = await api.twoFactorStatus()
      setStatus(answer)
      if (!answer.enabled || !areCodesUnseen || !isHere()) return
      areCodesUnseen = false
      toast(t('twofa.turnedOn'))
      enter({ kind: 'renew' })
    } catch {
      setStatus((held) => held ?? 'failed')
    }
  }, [enter, isHere])
  useEffect(() => void load(), [load])
  const retry = () => {
    setStatus(null)
    void load()
  }

  const note = (change: Partial<TwoFactor>) =>
    setStatus((held) => (held && held !== 'failed' ? { ...held, ...change } : held))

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
  async function askForKey(password?: string, expired = false): Promise<() => void> {
    try {
      const { secret, uri } = await api.twoFactorSetup(password)
      return () => enter({ kind: 'scan', secret, uri, expired })
    } catch (failure) {
      const { code } = refusalOf(failure)
      if (code === 'reauth_required' && !password) return () => enter({ kind: 'password' })
      if (code !== 'two_factor_on') throw failure
      return () => {
        enter(STATUS)
        void load()
      }
    }
  }

  const showCodes = (codes: readonly string[], done: 'twofa.turnedOn' | 'twofa.newCodes') => {
    areCodesUnseen = !isHere()
    enter({ kind: 'codes', codes, done })
  }

  return {
    status,
    step,
    busy,
    error,
    retry,
    enter,
    clearError: () => setError(null),
    setup: (password?: string) => void run(() => askForKey(password)),
    enable: (code: string) =>
      void run(async () => {
        try {
          const { recoveryCodes, recoveryCodesLeft } = await api.twoFactorEnable(code)
          return () => {
            note({ enabled: true, recoveryCodesLeft })
            showCodes(recoveryCodes, 'twofa.turnedOn')
          }
        } catch (failure) {
          if (isUnanswered(failure)) areCodesUnseen = true
          if (refusalOf(failure).code === 'setup_expired') return askForKey(undefined, true)
          throw failure
        }
      }),
    renew: (code: string) =>
      void run(async () => {
        const { recoveryCodes, recoveryCodesLeft } = await api.twoFactorRecoveryCodes(code)
        return () => {
          note({ recoveryCodesLeft })
          showCodes(recoveryCodes, 'twofa.newCodes')
        }
      }),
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
