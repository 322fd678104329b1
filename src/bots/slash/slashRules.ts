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

export type CommandMatch = MusicMatch | AppMatch

type MusicRow = { kind: 'cmd' | 'absent' } & MusicMatch
type AppRow = { kind: 'app' } & AppMatch

/** A row over the composer. */
export type SlashItem =
  | MusicRow
  | AppRow
  /** Offers to fill in the options of the command that is typed already. */
  | ({ kind: 'appform' } & AppMatch)
  | { kind: 'choice'; choice: SlashChoice }

export interface Offers {
  music: readonly ServerBot[]
  apps: readonly ChannelApp[]
  /** The command whose row was picked: no other is meant. */
  picked: CommandMatch | null
}

/** All that a "/" may mean, in order. A letter more only leaves some of them out. */
interface CommandRows {
  music: MusicRow[]
  apps: AppRow[]
  /** Shown where there is nothing else. */
  absent: MusicRow[]
}

const byName = readersOrder()

/** The command that a text begins with, or what is typed of it: in any script, with its marks and joiners. */
export function readSlash(text: string): SlashReading | null {
  const match = /^\/([-_\p{L}\p{M}\p{N}\u200c\u200d]{0,32})(?:\s([^]*))?$/u.exec(text)
  if (!match) return null
  const [, name = '', rest] = match
  return { name: name.toLowerCase(), phase: rest === undefined ? 'name' : 'args', rest: rest ?? '' }
}

/** What stands behind the name of a command; null when the text does not begin with it. */
export function argsOf({ cmd }: CommandMatch, text: string): string | null {
  const rest = text.slice(cmd.name.length + 1)
  return text.startsWith(`/${cmd.name}`) && /^(\s|$)/.test(rest) ? rest.trim() : null
}

const namesOf = (cmd: MusicCommand | AppCommand): string[] =>
  [cmd.name, ...('aliases' in cmd ? cmd.aliases : [])].map((name) => name.toLowerCase())

export const commandIn = (bot: ServerBot, name: string): MusicCommand | null =>
  bot.commands.find((cmd) => namesOf(cmd).includes(name)) ?? null

export function findAppCommand(apps: readonly ChannelApp[], name: string): AppMatch | null {
  for (const app of apps) {
    const cmd = app.commands.find((one) => namesOf(one).includes(name))
    if (cmd) return { app, cmd }
  }
  return null
}

function placeOf({ name }: MusicCommand): number {
  const place = MUSIC_COMMAND_ORDER.indexOf(name)
  return place < 0 ? MUSIC_COMMAND_ORDER.length : place
}

const musicRows = (kind: MusicRow['kind'], bots: readonly ServerBot[]): MusicRow[] =>
  bots
    .flatMap((bot) => bot.commands.map((cmd) => ({ kind, bot, cmd })))
    .sort((a, b) => placeOf(a.cmd) - placeOf(b.cmd) || byName(a.cmd.name, b.cmd.name))

export function commandRows(music: readonly ServerBot[], apps: readonly ChannelApp[]): CommandRows {
  const installed = music.filter((bot) => bot.installed)
  const own = installed.length > 0 ? [] : music.filter((bot) => bot.key === OWN_BOT)
  return {
    music: musicRows('cmd', installed),
    apps: apps
      .flatMap((app) => app.commands.map((cmd) => ({ kind: 'app' as const, app, cmd })))
      .sort((a, b) => byName(a.cmd.name, b.cmd.name) || byName(a.app.name, b.app.name)),
    absent: musicRows('absent', own),
  }
}

/** The rows whose command begins so; one that is called just so comes first. */
function rowsFor<Row extends MusicRow | AppRow>(rows: readonly Row[], typed: string): Row[] {
  const found = rows.filter(({ cmd }) => namesOf(cmd).some((name) => name.startsWith(typed)))
  const isWhole = ({ cmd }: Row) => cmd.name.toLowerCase() === typed
  return [...found.filter(isWhole), ...found.filter((row) => !isWhole(row))]
}

/** The music command whose argument is being typed. */
export function typedMusicCommand(name: string, { music, picked }: Offers): MusicCommand | null {
  if (picked) return 'bot' in picked ? picked.cmd : null
  const bot = music.find(({ installed }) => installed)
  return bot ? commandIn(bot, name) : null
}

/** A link needs no suggestions: it says what it means. */
export function wantsSuggestions(cmd: MusicCommand | null, rest: string): boolean {
  const typed = rest.trim()
  return cmd !== null && SUGGESTS.includes(cmd.name) && typed.length >= 2 && !/^https?:\/\//i.test(typed)
}

export function slashItems(
  text: string,
  offers: Offers,
  rows: CommandRows,
  choices: readonly SlashChoice[],
): SlashItem[] {
  const reading = readSlash(text)
  if (!reading || text.includes('\n')) return []
  const { name, phase } = reading
  if (phase === 'name') {
    const found = [...rowsFor(rows.music, name), ...rowsFor(rows.apps, name)]
    return found.length > 0 ? found : rowsFor(rows.absent, name).slice(0, ABSENT_SHOWN)
  }
  if (typedMusicCommand(name, offers)) return choices.map((choice) => ({ kind: 'choice', choice }))
  const { apps, picked } = offers
  const found = picked && 'app' in picked ? picked : findAppCommand(apps, name)
  return found?.cmd.options?.length ? [{ ...found, kind: 'appform' }] : []
}
