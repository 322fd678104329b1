import { useState } from 'react'
import { refusalOf } from '@/auth/removalRules'
import { cleanUsernameInput, passwordProblem, ruleText, usernameProblem } from '@/auth/signUpRules'
import type { Registration } from '@/core/apiAccount'
import { type BirthDate, useBirthDate } from './useBirthDate'
import { type UsernameCheck, useUsernameCheck } from './useUsernameCheck'

export interface AccountForm {
  name: string
  setName: (name: string) => void
  username: string
  setUsername: (typed: string) => void
  password: string
  setPassword: (password: string) => void
  check: UsernameCheck
  birth: BirthDate
  /** The first reason not to send the form. */
  problem: () => string | null
  /** What every way of signing up sends. */
  registration: () => Registration
  /** Marks the username when the service refused it. */
  refused: (failure: unknown, text: string) => void
}

/** Who somebody who signs up wants to be; `onType` hears of every change. */
export function useAccountForm(onType: () => void): AccountForm {
  const [name, setName] = useState('')
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')
  const { check, refuse } = useUsernameCheck(username)
  const birth = useBirthDate()

  const heard =
    <Args extends unknown[]>(set: (...args: Args) => void) =>
    (...args: Args) => {
      onType()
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
    problem: () =>
      ruleText(usernameProblem(username)) ??
      check.text ??
      ruleText(passwordProblem(password, { username })) ??
      birth.problem(),
    registration: () => ({
      username,
      password,
      ...(name.trim() && { displayName: name.trim() }),
      ...(birth.iso && { birthDate: birth.iso }),
    }),
    refused(failure, text) {
      if (refusalOf(failure).code?.startsWith('username_')) refuse(text)
    },
  }
}
