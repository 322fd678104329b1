import type { AppCommand, ChannelApp } from '@/core/protocol'
import type { FormValues, OptionFault } from './optionRules'
import type { CommandMatch } from './slashRules'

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
  /** The command whose row was picked, as long as the text begins with it. */
  picked: CommandMatch | null
  form: CommandFormState | null
}
