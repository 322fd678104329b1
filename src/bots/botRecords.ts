import type { AppCommand, AppOption, ChannelApp, MusicBot } from '@/core/protocol'
import { readId, recordOrNull, textOf, textOrNull } from '@/core/unknownValues'
import { amount, records, shownText, words } from './botFields'

export type MusicCommand = Omit<MusicBot['commands'][number], 'arg'> & { arg: string | null }

/** A music bot of a server, with the texts that it listens to. */
export type ServerBot = Omit<MusicBot, 'id' | 'commands'> & { id: number | null; commands: MusicCommand[] }

const listOf = (reply: unknown, name: string) => records(recordOrNull(reply)?.[name])

/** Without those that have no name, and those whose name is taken: nobody could tell them apart. */
function named<Item extends { name: string }>(items: Item[]): Item[] {
  const taken = new Set([''])
  return items.filter(({ name }) => !taken.has(name) && taken.add(name))
}

const readMusicCommand = (raw: Record<string, unknown>): MusicCommand => ({
  name: textOf(raw.name),
  aliases: Array.isArray(raw.aliases) ? raw.aliases.filter((alias) => typeof alias === 'string') : [],
  arg: textOrNull(raw.arg),
  required: Boolean(raw.required),
  dj: Boolean(raw.dj),
})

export function readServerBots(reply: unknown): ServerBot[] {
  const bots = listOf(reply, 'bots').map((raw) => ({
    key: textOf(raw.key),
    id: Number(raw.id) || null,
    name: shownText(raw.name),
    avatar: textOrNull(raw.avatar),
    installed: Boolean(raw.installed),
    commands: named(records(raw.commands).map(readMusicCommand)),
  }))
  return bots.filter(({ key }) => key)
}

const isChoiceValue = (value: unknown): value is string | number =>
  typeof value === 'string' || typeof value === 'number'

const readChoices = (raw: unknown): AppOption['choices'] =>
  Array.isArray(raw)
    ? records(raw).flatMap(({ name, value }) =>
        isChoiceValue(value) ? [{ name: shownText(name) || shownText(String(value)), value }] : [],
      )
    : undefined

const readOption = (raw: Record<string, unknown>): AppOption => ({
  name: textOf(raw.name),
  description: words(raw.description),
  type: textOf(raw.type) as AppOption['type'],
  required: Boolean(raw.required),
  choices: readChoices(raw.choices),
  minLength: amount(raw.minLength),
  maxLength: amount(raw.maxLength),
  minValue: amount(raw.minValue),
  maxValue: amount(raw.maxValue),
})

const readAppCommand = (raw: Record<string, unknown>): AppCommand => ({
  name: textOf(raw.name),
  description: words(raw.description),
  options: named(records(raw.options).map(readOption)),
})

export function readChannelApps(reply: unknown): ChannelApp[] {
  const apps = listOf(reply, 'apps').map((raw) => ({
    id: readId(raw.id),
    name: shownText(raw.name) || shownText(raw.username),
    username: textOf(raw.username),
    avatar: textOrNull(raw.avatar),
    commands: named(records(raw.commands).map(readAppCommand)),
  }))
  return apps.filter(({ id, commands }) => id && commands.length > 0)
}
