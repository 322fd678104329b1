import type { AppCommand, ChannelApp } from '@/core/protocol'
import { readersOrder } from '@/messaging/people/persianOrder'
import type { MusicCommand, ServerBot } from '../botRecords'

/** The one of the service itself. */
const OWN_BOT = 'music'
const ABSENT_SHOWN = 5
const SUGGESTS = ['play', 'playtop', 'playskip', 'search']
/** The most used first; others follow by name. */
const MUSIC_COMMAND_ORDER =
  'play pause resume skip queue nowplaying stop leave loop shuffle volume search lyrics playtop playskip seek join autoplay help'.split(
    ' ',
  )

export interface SlashReading {
  name: string
  /** The word is still being typed, or what stands behind it. */
  phase: 'name' | 'args'
  /** All behind the one blank after the word. */
  rest: string
}

export interface MusicMatch {
  bot: ServerBot
  cmd: MusicCommand
}

export interface AppMatch {
  app: ChannelApp
  cmd: AppCommand
}

export interface SlashChoice {
  name: string
  value: string
}

/** A row over the composer. */
export type SlashItem =
  | ({ kind: 'cmd' | 'absent' } & MusicMatch)
  /** 'appform' offers to fill in the options of the command that is typed already. */
  | ({ kind: 'app' | 'appform' } & AppMatch)
  | { kind: 'choice'; choice: SlashChoice }

export interface Offers {
  music: readonly ServerBot[]
  apps: readonly ChannelApp[]
  /** The app whose command was picked: no other is meant. */
  chosen: number | null
}

const byName = readersOrder()

/** A command as a music bot understands it. */
export function parseSlash(text: string): { name: string; args: string } | null {
  const [, name, args = ''] = /^\/([a-z]{1,20})(?:\s+([^]*))?$/i.exec(text.trim()) ?? []
  return name ? { name: name.toLowerCase(), args } : null
}

/** What is being typed; commands of apps may be written in any script. */
export function readSlash(text: string): SlashReading | null {
  const match = /^\/([-_\p{Ll}\p{Lu}\p{Lo}\p{Lm}\p{N}]{0,32})(?:\s([^]*))?$/u.exec(text)
  if (!match) return null
  const [, name = '', rest] = match
  return { name: name.toLowerCase(), phase: rest === undefined ? 'name' : 'args', rest: rest ?? '' }
}

export function commandIn(bot: ServerBot, name: string): MusicCommand | null {
  const wanted = name.toLowerCase()
  return bot.commands.find((cmd) => cmd.name === wanted || cmd.aliases.includes(wanted)) ?? null
}

function placeOf(cmd: MusicCommand, typed: string): number {
  if (cmd.name === typed) return -1
  const place = MUSIC_COMMAND_ORDER.indexOf(cmd.name)
  return place < 0 ? MUSIC_COMMAND_ORDER.length : place
}

export function matchCommands(bots: readonly ServerBot[], prefix: string): MusicMatch[] {
  const typed = prefix.toLowerCase()
  return bots
    .flatMap((bot) => bot.commands.map((cmd) => ({ bot, cmd })))
    .filter(({ cmd }) => [cmd.name, ...cmd.aliases].some((name) => name.startsWith(typed)))
    .sort((a, b) => placeOf(a.cmd, typed) - placeOf(b.cmd, typed) || byName(a.cmd.name, b.cmd.name))
}

export function matchAppCommands(apps: readonly ChannelApp[], prefix: string): AppMatch[] {
  const typed = prefix.toLowerCase()
  const isOther = ({ cmd }: AppMatch) => Number(cmd.name !== typed)
  return apps
    .flatMap((app) => app.commands.map((cmd) => ({ app, cmd })))
    .filter(({ cmd }) => cmd.name.startsWith(typed))
    .sort(
      (a, b) => isOther(a) - isOther(b) || byName(a.cmd.name, b.cmd.name) || byName(a.app.name, b.app.name),
    )
}

export function findAppCommand(
  apps: readonly ChannelApp[],
  name: string,
  chosen: number | null = null,
): AppMatch | null {
  const wanted = name.toLowerCase()
  for (const app of apps) {
    const cmd = (chosen === null || app.id === chosen) && app.commands.find((one) => one.name === wanted)
    if (cmd) return { app, cmd }
  }
  return null
}

/** A link needs no suggestions: it says what it means. */
export function wantsSuggestions(cmd: MusicCommand | null, rest: string): boolean {
  const typed = rest.trim()
  return cmd !== null && SUGGESTS.includes(cmd.name) && typed.length >= 2 && !/^https?:\/\//i.test(typed)
}

export function slashItems(
  text: string,
  { music, apps, chosen }: Offers,
  choices: readonly SlashChoice[],
): SlashItem[] {
  const reading = readSlash(text)
  if (!reading || text.includes('\n')) return []
  const { name, phase } = reading
  const installed = music.filter((bot) => bot.installed)

  if (phase === 'name') {
    const ofApps = matchAppCommands(apps, name).map((match) => ({ kind: 'app' as const, ...match }))
    if (installed.length || ofApps.length) {
      return [
        ...matchCommands(installed, name).map((match) => ({ kind: 'cmd' as const, ...match })),
        ...ofApps,
      ]
    }
    const own = music.filter((bot) => bot.key === OWN_BOT)
    return matchCommands(own, name)
      .slice(0, ABSENT_SHOWN)
      .map((match) => ({ kind: 'absent', ...match }))
  }

  if (installed[0] && commandIn(installed[0], name)) {
    return choices.map((choice) => ({ kind: 'choice', choice }))
  }
  const found = findAppCommand(apps, name, chosen)
  return found?.cmd.options?.length ? [{ kind: 'appform', ...found }] : []
}
