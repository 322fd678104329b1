import { useEffect, useState } from 'react'
import { usernameVerdict } from '@/auth/signInRules'
import { isRuleCode, ruleText, usernameProblem } from '@/auth/signUpRules'
import { askLater } from '@/core/askLater'
import { api } from '@/core/service/api'
import { type TextKey, tRaw } from '@/i18n/text'

const PAUSE_MS = 400

export interface UsernameCheck {
  state: 'idle' | 'checking' | 'free' | 'taken'
  /** Why it cannot be had. */
  text?: string
}

const IDLE: UsernameCheck = { state: 'idle' }
const CHECKING: UsernameCheck = { state: 'checking' }

function checkOf(reply: Parameters<typeof usernameVerdict>[0], taken: TextKey): UsernameCheck {
  const { free, code } = usernameVerdict(reply)
  if (free) return { state: 'free' }
  const rule = isRuleCode(code) ? ruleText(code) : null
  return { state: 'taken', text: rule ?? tRaw(taken) }
}

/** Whether a new username can still be had; asked once the typing rests. `refuse` notes what came out later. */
export function useUsernameCheck(
  username: string,
  taken: TextKey = 'auth.err.username_taken',
): {
  check: UsernameCheck
  refuse: (text: string) => void
} {
  const [answer, setAnswer] = useState<{ username: string; check: UsernameCheck } | null>(null)
  const isValid = usernameProblem(username) === null

  useEffect(() => {
    if (!isValid) return
    const ask = () =>
      api.usernameAvailable(username).then(
        (reply) => checkOf(reply, taken),
        () => IDLE,
      )
    return askLater(PAUSE_MS, ask, (check) => setAnswer({ username, check }))
  }, [isValid, username, taken])

  const known = answer?.username === username ? answer.check : CHECKING
  return {
    check: isValid ? known : IDLE,
    refuse: (text) => setAnswer({ username, check: { state: 'taken', text } }),
  }
}
