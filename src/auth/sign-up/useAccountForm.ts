import { useState } from 'react'
import { refusalOf } from '@/auth/refusal'
import {
  cleanUsernameInput,
  isRuleCode,
  passwordProblem,
  ruleText,
  usernameProblem,
} from '@/auth/signUpRules'
import type { Registration } from '@/core/service/apiAccount'
import { type BirthDate, useBirthDate } from './useBirthDate'
import { type UsernameCheck, useUsernameCheck } from './useUsernameCheck'

/** What keeps the form from being sent, and where; a new one each time that somebody tries. */
interface FormFault {
  field: 'username' | 'password' | 'birth'
  text: string
}

export interface AccountForm {
  name: string
  setName: (name: string) => void
  username: string
  setUsername: (typed: string) => void
  password: string
  setPassword: (password: string) => void
  check: UsernameCheck
  birth: BirthDate
  /** Until something is typed again. */
  fault: FormFault | null
  /** Marks the first field that keeps the form from being sent. */
  mayBeSent: () => boolean
  /** What every way of signing up sends. */
  registration: () => Registration
  /** Marks the username or password that the service refused; false when the refusal is about neither. */
  takeRefusal: (failure: unknown, text: string) => boolean
}

/** Who somebody who signs up wants to be; `onType` hears of every change. */
export function useAccountForm(onType: () => void): AccountForm {
  const [name, setName] = useState('')
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')
  const { check, refuse } = useUsernameCheck(username)
  const birth = useBirthDate()
  const [fault, setFault] = useState<FormFault | null>(null)

  function findFault(): FormFault | null {
    const name = ruleText(usernameProblem(username)) ?? check.text
    if (name) return { field: 'username', text: name }
    const secret = ruleText(passwordProblem(password, { username }))
    if (secret) return { field: 'password', text: secret }
    const date = birth.problem()
    return date ? { field: 'birth', text: date } : null
  }

  const heard =
    <Args extends unknown[]>(set: (...args: Args) => void) =>
    (...args: Args) => {
      onType()
      setFault(null)
      set(...args)
    }

  return {
    name,
    setName: heard(setName),
    username,
    setUsername: heard((typed: string) => setUsername(cleanUsernameInput(typed))),
    password,
    setPassword: heard(setPassword),
    check,
    birth: { ...birth, set: heard(birth.set) },
    fault,
    mayBeSent() {
      const found = findFault()
      setFault(found)
      return found === null
    },
    registration: () => ({
      username,
      password,
      ...(name.trim() && { displayName: name.trim() }),
      ...(birth.iso && { birthDate: birth.iso }),
    }),
    takeRefusal(failure, text) {
      const { code } = refusalOf(failure)
      const isName = code?.startsWith('username_') ?? false
      if (!isName && !isRuleCode(code)) return false
      if (isName) refuse(text)
      setFault({ field: isName ? 'username' : 'password', text })
      return true
    },
  }
}
