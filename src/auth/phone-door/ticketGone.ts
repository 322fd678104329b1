import type { Dispatch } from 'react'
import { refusalOf } from '@/auth/refusal'
import { t } from '@/i18n/text'
import type { PhoneEvent } from './phoneFlow'

/** Starts over with the number when its confirmation no longer counts; false when it still does. */
export function ticketGone(failure: unknown, dispatch: Dispatch<PhoneEvent>): boolean {
  const { code } = refusalOf(failure)
  if (code !== 'signup_expired' && code !== 'phone_taken') return false
  const message = t(code === 'phone_taken' ? 'auth.linkTaken' : 'auth.linkExpired')
  dispatch({ type: 'ticketGone', message })
  return true
}
