import type { AppCommand } from '@/core/protocol'
import type { FormValue, FormValues } from './optionRules'
import {
  type AppMatch,
  commandIn,
  findAppCommand,
  type MusicMatch,
  type Offers,
  parseSlash,
  readSlash,
} from './slashRules'

/** Run at once with these values, or show the form with them. */
export type RunPlan = { run: FormValues } | { form: FormValues }

/** What becomes of a text that is sent. */
export type SendPlan =
  | { kind: 'message' | 'absent' }
  | ({ kind: 'music'; args: string } & MusicMatch)
  | ({ kind: 'musicNeedsArg' } & MusicMatch)
  | ({ kind: 'app' } & AppMatch & RunPlan)

/** Typed words go into the first field for words, so that none are lost when a form opens. */
export function planRun({ options = [] }: AppCommand, rest: string): RunPlan {
  const typed = rest.trim()
  const field = options.find(({ type, choices }) => type === 'string' && !choices)
  const values = new Map<string, FormValue>(typed && field ? [[field.name, typed]] : [])
  const isWhole = options.length === values.size && (values.size === 1 || !typed)
  return isWhole ? { run: values } : { form: values }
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
