import type { ServerDetail, VoicePerson } from '@/core/protocol'
import { isRecord, readId, textOf } from '@/core/unknownValues'
import { can, P } from '@/messaging/channels/permissionRules'

/** Up to this many voice channels are all listed, empty ones too. */
export const EMPTY_SHOWN_UPTO = 3

type VoiceMap = Readonly<Record<number, VoicePerson[]>>

/** By voice channel: the server that it belongs to. */
export type VoiceOwners = Readonly<Record<number, number>>

interface NamedChannel {
  id: number
  name: string
}

/** The life of one server, as the overview tells it. */
export interface ServerOverviewEntry {
  online: number
  /** Those the user can see; null when the overview does not say. */
  voice: NamedChannel[] | null
  /** Whether the user may join them. */
  connect: boolean
}

export type ServersOverview = Readonly<Record<number, ServerOverviewEntry>>

export function readOverview(value: unknown): ServersOverview {
  const servers = isRecord(value) && isRecord(value.servers) ? value.servers : {}
  return Object.fromEntries(
    Object.entries(servers).flatMap(([id, entry]) => (isRecord(entry) ? [[id, readEntry(entry)]] : [])),
  )
}

function readEntry({ online, voice, connect }: Record<string, unknown>): ServerOverviewEntry {
  const channels = Array.isArray(voice)
    ? voice.flatMap((item: unknown) =>
        isRecord(item) && readId(item.id) ? [{ id: readId(item.id), name: textOf(item.name) }] : [],
      )
    : null
  return { online: Number(online) || 0, voice: channels, connect: connect !== false }
}

export interface HomeVoicePerson {
  userId: number
  name: string
  username: string
  avatar: string | null
  channelId: number
  muted: boolean
}

export interface ServerVoice {
  /** Each once, whatever the channels say. */
  people: HomeVoicePerson[]
  /** At least two sit in one channel. */
  together: boolean
}

export interface HomeVoiceChannel extends NamedChannel {
  people: HomeVoicePerson[]
}

const personIn = (channelId: number, person: VoicePerson): HomeVoicePerson => ({
  userId: person.userId,
  name: person.name || person.username || '',
  username: person.username,
  avatar: person.avatar,
  channelId,
  muted: person.muted,
})

export const voiceOwnersFromOverview = (overview: ServersOverview | null): VoiceOwners =>
  Object.fromEntries(
    Object.entries(overview ?? {}).flatMap(([id, { voice }]) =>
      (voice ?? []).map((channel) => [channel.id, Number(id)]),
    ),
  )

/** Who sits in voice, by server; servers without anybody have no entry. */
export function voiceByServer(
  voice: VoiceMap,
  owners: VoiceOwners,
  serverIds: readonly number[],
): Record<number, ServerVoice> {
  const found: Record<number, ServerVoice> = {}
  // Keys that are whole numbers come in rising order.
  for (const [key, people] of Object.entries(voice)) {
    const channelId = Number(key)
    const owner = owners[channelId]
    if (!owner || !people.length || !serverIds.includes(owner)) continue
    const entry = (found[owner] ??= { people: [], together: false })
    entry.together ||= people.length > 1
    for (const person of people) {
      if (!entry.people.some(({ userId }) => userId === person.userId)) {
        entry.people.push(personIn(channelId, person))
      }
    }
  }
  return found
}

interface KnownVoiceChannels {
  /** null while nothing is known. */
  list: HomeVoiceChannel[] | null
  connect: boolean | null
}

/** The voice channels of a server: of its loaded detail, or else of the overview. */
export function voiceChannelsFor(
  detail: ServerDetail | undefined,
  entry: ServerOverviewEntry | undefined,
  voice: VoiceMap,
): KnownVoiceChannels {
  const channels = detail ? detail.channels.filter(({ type }) => type === 'voice') : entry?.voice
  if (!channels) return { list: null, connect: null }
  return {
    list: channels.map(({ id, name }) => ({
      id,
      name,
      people: (voice[id] ?? []).map((person) => personIn(id, person)),
    })),
    connect: detail ? can(detail, P.CONNECT) : (entry?.connect ?? null),
  }
}

/** Of many voice channels only those that somebody sits in, and that of the user's own call. */
export function voiceRows(
  list: HomeVoiceChannel[] | null,
  callChannelId: number | null = null,
): { shown: HomeVoiceChannel[]; hidden: number } {
  if (!list || list.length <= EMPTY_SHOWN_UPTO) return { shown: list ?? [], hidden: 0 }
  const shown = list.filter(({ id, people }) => people.length > 0 || id === callChannelId)
  return { shown, hidden: list.length - shown.length }
}
