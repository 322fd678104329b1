import type { AppCommand, ChannelApp } from '@/core/protocol'
import type { FormValues, OptionFault } from './optionRules'

export interface CommandFormState {
  /** Tells this opening from every other: late answers belong to the one that asked. */
  id: number
  app: ChannelApp
  cmd: AppCommand
  values: FormValues
  error: OptionFault | null
  /** The command is on its way. */
  busy: boolean
}

export interface SlashState {
  /** What stands in the composer. */
  text: string
  /** The commands were closed until the next "/". */
  dismissed: boolean
  /** The app whose command was picked. */
  chosen: number | null
  form: CommandFormState | null
}
