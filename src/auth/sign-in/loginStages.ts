import type { ComponentType } from 'react'
import type { AuthOptions } from '@/core/protocol'
import type { FlowKit, StageHead } from './flowKit'

export interface StageProps {
  kit: FlowKit
  options: AuthOptions
  /** What the password form has as the username or number. */
  identifier: string
  onHead: (head: StageHead) => void
  onUsePassword: (identifier?: string) => void
  /** Back to the first form. */
  onExit: () => void
}

/** The ways in besides the password; the sign-in screen offers those that stand here. */
export const loginStages: Partial<
  Record<'phone' | 'code' | 'forgot' | 'register', ComponentType<StageProps>>
> = {}

export type StageName = keyof typeof loginStages
