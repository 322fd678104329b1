import { useEffect, useState } from 'react'
import { contactsChanged, refreshQuietly } from '@/accounts/accountRecord'
import { askForCode } from '@/auth/flow/codeRequests'
import { useCodeEntry } from '@/auth/useCodeEntry'
import { useCountdown } from '@/auth/useCountdown'
import type { Challenge, ContactFields, ContactState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { formErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useLatest } from '@/ui/useLatest'
import { useNewest } from '@/ui/useNewest'

const RESEND_S = 60

export interface NumberFlowEvents {
  onDone?: (reply: ContactFields) => void
  /** Hears whether the form waits for a code. */
  onChallenge?: (waiting: boolean) => void
}

const myId = () => useChat.getState().user?.id

export type NumberFlow = ReturnType<typeof useNumberFlow>

/** Adds a mobile number to the signed-in account, and confirms it with a texted code. */
export function useNumberFlow({ onDone, onChallenge }: NumberFlowEvents) {
  const [state, setState] = useState<ContactState | null>(null)
  const [phone, setPhone] = useState('')
  const [password, setPassword] = useState('')
  const [passwordNeeded, setPasswordNeeded] = useState(false)
  const [challenge, setChallenge] = useState<Challenge | null>(null)
  const [error, setError] = useState<string | null>(null)
  const { busy, run } = useBusy()
  /** A late answer about one number must not disturb who is writing another one. */
  const askAnew = useNewest()
  const entry = useCodeEntry((code) => void confirm(code))
  const resend = useCountdown()

  useEffect(() => {
    let shown = true
    const id = myId()
    const take = (reply: ContactState) => {
      if (!shown) return
      setState(reply)
      setPasswordNeeded(!(Number(reply.freshForS) > 0))
      contactsChanged(reply, id)
    }
    // Without an answer the form is open all the same.
    api.contactState().then(take, () => undefined)
    return () => {
      shown = false
    }
  }, [])

  const waiting = challenge !== null
  const tellChallenge = useLatest((isWaiting: boolean) => onChallenge?.(isWaiting))
  useEffect(() => {
    tellChallenge(waiting)
    return () => tellChallenge(false)
  }, [waiting, tellChallenge])

  function refused(failure: unknown, isWanted: () => boolean): void {
    // The number may be saved, and only the answer lost.
    void refreshQuietly()
    if (!isWanted()) return
    if (failure instanceof ApiError) {
      if (failure.retryAfterS) resend.start(failure.retryAfterS)
      if (failure.code === 'reauth_required') setPasswordNeeded(true)
    }
    setError(formErrorText(failure))
  }

  const send = () =>
    run(async () => {
      if (!phone.trim()) return
      if (passwordNeeded && !password) {
        setError(t('account.passwordNeeded'))
        return
      }
      setError(null)
      const isWanted = askAnew()
      try {
        const number = phone.trim()
        const reply = await askForCode(`contact ${myId()} ${number}`, () =>
          api.contactStart(number, passwordNeeded ? password : undefined),
        )
        if (!isWanted()) return
        setChallenge(reply)
        entry.clear()
        resend.start(reply.resendInS || RESEND_S)
      } catch (failure) {
        refused(failure, isWanted)
      }
    })

  const confirm = (code: string) =>
    run(async () => {
      if (!challenge) return
      setError(null)
      const id = myId()
      const isWanted = askAnew()
      try {
        const reply = await api.contactVerify(challenge.challengeId, code)
        toast(t('account.saved'), '✅')
        contactsChanged(reply, id)
        onDone?.(reply)
      } catch (failure) {
        refused(failure, isWanted)
        entry.askAgain()
      }
    })

  function change(): void {
    askAnew()
    resend.stop()
    setChallenge(null)
    entry.clear()
    setError(null)
  }

  return {
    /** false where the service can text no codes. */
    isOpen: state === null || state.channels?.phone === true,
    phone,
    setPhone,
    password,
    setPassword,
    passwordNeeded,
    send,
    /** null until a code was sent. */
    challenge,
    entry,
    confirm,
    resendWait: resend.wait,
    /** Back to the number. */
    change,
    error,
    busy,
  }
}
