import type { Dispatch } from 'react'
import type { FlowKit } from '@/auth/flow/flowKit'
import type { AccountForm } from '@/auth/sign-up/useAccountForm'
import type { PhoneEvent, PhoneFlow } from './phoneFlow'

/** What was typed on the way; it stays while the door is open. */
export interface DoorTexts {
  identifier: string
  password: string
  note: string
  email: string
}

export interface PhoneStageProps {
  flow: PhoneFlow
  dispatch: Dispatch<PhoneEvent>
  /** Goes to another stage, unless a request runs. */
  go: (to: PhoneFlow['stage']) => void
  kit: FlowKit
  texts: DoorTexts
  onTexts: (change: Partial<DoorTexts>) => void
  form: AccountForm
  onUsePassword: (identifier?: string) => void
}
