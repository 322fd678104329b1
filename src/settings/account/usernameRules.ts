import { formatDay } from '@/auth/removalRules'
import type { UsernameCheck } from '@/auth/sign-up/useUsernameCheck'
import { isRuleCode, ruleText, usernameProblem } from '@/auth/signUpRules'
import { ApiError } from '@/core/service/apiError'
import { recordOrNull, textOf } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { getLang } from '@/i18n/langState'
import { t } from '@/i18n/text'

export interface UsernameHint {
  text: string
  tone: 'ok' | 'bad' | 'muted'
}

export const isSameName = (name: string, current: string): boolean =>
  name !== '' && name === current.toLowerCase()

/** What stands under the field while a name is typed. */
export function usernameHint(name: string, current: string, check: UsernameCheck): UsernameHint {
  if (isSameName(name, current)) return { text: t('uname.same'), tone: 'bad' }
  const problem = name && usernameProblem(name)
  if (problem) return { text: ruleText(problem) ?? t('uname.hint'), tone: 'bad' }
  if (check.state === 'checking') return { text: '…', tone: 'muted' }
  if (check.state === 'free') return { text: isolate(`@${name}`), tone: 'ok' }
  if (check.state === 'taken') return { text: check.text ?? t('uname.taken'), tone: 'bad' }
  return { text: t('uname.hint'), tone: 'muted' }
}

export const dayOf = (iso: string): string => formatDay(new Date(iso), getLang())

/** null for a failure that has no words of its own here. `formatDate`: for a time of the service. */
export function usernameChangeError(
  error: unknown,
  formatDate: (iso: string) => string = String,
): string | null {
  if (!(error instanceof ApiError) || !error.code) return null
  switch (error.code) {
    case 'username_taken':
      return t('uname.taken')
    case 'username_same':
      return t('uname.same')
    case 'current_password_required':
      return t('uname.passwordNeeded')
    case 'wrong_password':
      return t('uname.wrongPassword')
    case 'username_change_too_soon': {
      const next = textOf(recordOrNull(error.data)?.nextChangeAt)
      return t('uname.tooSoon', { date: next && formatDate(next) })
    }
    default:
      return isRuleCode(error.code) ? ruleText(error.code) : null
  }
}
