import { useRef, useState } from 'react'
import { refusalOf } from '@/auth/refusal'
import {
  cleanUsernameInput,
  isRuleCode,
  passwordProblem,
  ruleText,
  usernameProblem,
} from '@/auth/signUpRules'
import type { Session } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { Registration } from '@/core/service/apiAccount'
import { isUnanswered } from '@/core/service/apiError'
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
  /** Makes the account; `more` is what only one way of signing up sends. */
  register: (more?: Partial<Registration>) => Promise<Session>
  /** Marks the username or password that the service refused; false when the refusal is about neither. */
  takeRefusal: (failure: unknown, text: string) => boolean
}

const after =
  <Args extends unknown[]>(first: () => void, set: (...args: Args) => void) =>
  (...args: Args) => {
    first()
    set(...args)
  }

/** The same form, whose `onType` hears of every change. */
export const heardForm = (form: AccountForm, onType: () => void): AccountForm => ({
  ...form,
  setName: after(onType, form.setName),
  setUsername: after(onType, form.setUsername),
  setPassword: after(onType, form.setPassword),
  birth: { ...form.birth, set: after(onType, form.birth.set) },
})

/** Who somebody who signs up wants to be. */
export function useAccountForm(): AccountForm {
  const [name, setName] = useState('')
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')
  const { check, refuse } = useUsernameCheck(username)
  const birth = useBirthDate()
  const [fault, setFault] = useState<FormFault | null>(null)
  /** Sent without an answer: the account may exist by now. */
  const unanswered = useRef<Registration | null>(null)

  function findFault(): FormFault | null {
    const name = ruleText(usernameProblem(username)) ?? check.text
    if (name) return { field: 'username', text: name }
    const secret = ruleText(passwordProblem(password, { username }))
    if (secret) return { field: 'password', text: secret }
    const date = birth.problem()
    return date ? { field: 'birth', text: date } : null
  }

  async function register(more?: Partial<Registration>): Promise<Session> {
    const body: Registration = {
      username,
      password,
      ...(name.trim() && { displayName: name.trim() }),
      ...(birth.iso && { birthDate: birth.iso }),
      ...more,
    }
    try {
      return await api.register(body)
    } catch (failure) {
      if (isUnanswered(failure)) {
        unanswered.current = body
        throw failure
      }
      const sent = unanswered.current
      if (sent?.username !== username || sent.password !== password) throw failure
      // Then it stands in its own way.
      return api.login(username, password).catch((refusal: unknown) => {
        throw isUnanswered(refusal) ? refusal : failure
      })
    }
  }

  const form: AccountForm = {
    name,
    setName,
    username,
    setUsername: (typed) => setUsername(cleanUsernameInput(typed)),
    password,
    setPassword,
    check,
    birth,
    fault,
    mayBeSent() {
      const found = findFault()
      setFault(found)
      return found === null
    },
    register,
    takeRefusal(failure, text) {
      const { code } = refusalOf(failure)
      const isName = code?.startsWith('username_') ?? false
      if (!isName && !isRuleCode(code)) return false
      if (isName) refuse(text)
      setFault({ field: isName ? 'username' : 'password', text })
      return true
    },
  }
  return heardForm(form, () => setFault(null))
}
