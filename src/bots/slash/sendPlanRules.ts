import type { AppCommand } from '@/core/protocol'
import { type FormValue, type FormValues, latinDigits } from './optionRules'
import {
  type AppMatch,
  argsOf,
  commandIn,
  findAppCommand,
  type MusicMatch,
  type Offers,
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

const planMusic = (match: MusicMatch, args: string): SendPlan =>
  match.cmd.required && !args ? { ...match, kind: 'musicNeedsArg' } : { ...match, kind: 'music', args }

const planApp = (match: AppMatch, rest: string): SendPlan => ({
  ...match,
  ...planRun(match.cmd, rest),
  kind: 'app',
})

export function planSend(text: string, { music, apps, picked }: Offers): SendPlan {
  const sent = text.trim()
  if (picked) {
    const args = argsOf(picked, sent) ?? ''
    return 'bot' in picked ? planMusic(picked, args) : planApp(picked, args)
  }

  const reading = readSlash(sent)
  if (!reading?.name) return { kind: 'message' }
  const { name, rest } = reading
  const matches = music.flatMap((bot) => {
    const cmd = commandIn(bot, name)
    return cmd ? [{ bot, cmd }] : []
  })
  const match = matches.find(({ bot }) => bot.installed)
  if (match) return planMusic(match, rest.trim())
  const found = findAppCommand(apps, name)
  if (found) return planApp(found, rest)
  return { kind: matches.length ? 'absent' : 'message' }
}
