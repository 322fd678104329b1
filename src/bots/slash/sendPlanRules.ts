import type { AppCommand } from '@/core/protocol'
import { type FormValue, type FormValues, latinDigits } from './optionRules'
import {
  type AppMatch,
  commandIn,
  findAppCommand,
  type MusicMatch,
  type Offers,
  parseSlash,
  readSlash,
} from './slashRules'

/** Run at once with these values, or show the form with them. `left`: what was typed and no field takes. */
export type RunPlan = { run: FormValues } | { form: FormValues; left: string }

/** What becomes of a text that is sent. */
export type SendPlan =
  | { kind: 'message' | 'absent' }
  | ({ kind: 'music'; args: string } & MusicMatch)
  | ({ kind: 'musicNeedsArg' } & MusicMatch)
  | ({ kind: 'app' } & AppMatch & RunPlan)

/** What was typed goes into the first field for words, else for a number. */
export function planRun({ options = [] }: AppCommand, rest: string): RunPlan {
  const typed = rest.trim()
  const free = options.filter(({ choices }) => !choices)
  const words = free.find(({ type }) => type === 'string')
  const field = words ?? free.find(({ type }) => type === 'integer' || type === 'number')
  const value = words ? typed : latinDigits(typed)
  const values = new Map<string, FormValue>(typed && field ? [[field.name, value]] : [])
  const isWhole = options.length === values.size && (words !== undefined || !typed)
  return isWhole ? { run: values } : { form: values, left: field ? '' : typed }
}

/** `known`: the bots of the server are; before that no text is taken for a command of theirs. */
export function planSend(text: string, offers: Offers & { known: boolean }): SendPlan {
  const sent = text.trim()
  const { music, apps, chosen, known } = offers
  const parsed = known ? parseSlash(sent) : null
  const matches = music.flatMap((bot) => {
    const cmd = parsed && commandIn(bot, parsed.name)
    return cmd ? [{ bot, cmd }] : []
  })
  const match = matches.find(({ bot }) => bot.installed)
  if (match && parsed) {
    if (match.cmd.required && !parsed.args) return { kind: 'musicNeedsArg', ...match }
    return { kind: 'music', args: parsed.args, ...match }
  }

  const reading = readSlash(sent)
  const found = reading?.name ? findAppCommand(apps, reading.name, chosen) : null
  if (found && reading) return { kind: 'app', ...found, ...planRun(found.cmd, reading.rest) }
  return { kind: matches.length ? 'absent' : 'message' }
}
