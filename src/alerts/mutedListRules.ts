import type { Conversation, Mute, Server, ServerDetail } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { t } from '@/i18n/text'
import { isMuted } from '@/messaging/muteRules'

/** A row of the muted list. */
export interface MuteEntry {
  kind: 'conv' | 'server' | 'channel'
  id: number
  /** null for a chat. */
  serverId: number | null
  title: string
  /** The server of a channel. */
  context: string | null
  mutedUntil: string
  avatar: string | null
  isGroup: boolean
}

type Details = Readonly<Record<number, ServerDetail>>

const byTitle = (entries: MuteEntry[]) => entries.sort((a, b) => a.title.localeCompare(b.title))

export function mutedEntries(
  conversations: Conversation[],
  servers: Server[],
  details: Details,
  now = serviceNow(),
): MuteEntry[] {
  const chats = conversations.flatMap((row) => entryIfMuted(row.mutedUntil, now, chatEntry(row)))
  const whole = servers.flatMap((server) =>
    entryIfMuted(server.mutedUntil ?? details[server.id]?.mutedUntil, now, serverEntry(server)),
  )
  const channels = servers.flatMap((server) => mutedChannels(server, details[server.id], now))
  return [...byTitle(chats), ...byTitle(whole), ...byTitle(channels)]
}

type Entry = Omit<MuteEntry, 'mutedUntil'>

const entryIfMuted = (mute: Mute | undefined, now: number, entry: Entry): MuteEntry[] =>
  mute && isMuted(mute, now) ? [{ ...entry, mutedUntil: mute }] : []

const chatEntry = (row: Conversation): Entry => ({
  kind: 'conv',
  id: row.id,
  serverId: null,
  title: row.isSaved ? t('chats.saved') : row.name || '',
  context: null,
  avatar: (row.type === 'private' ? row.otherUser?.avatar : null) || row.avatar || null,
  isGroup: row.type === 'group',
})

const serverEntry = ({ id, name, icon }: Server): Entry => ({
  kind: 'server',
  id,
  serverId: id,
  title: name,
  context: null,
  avatar: icon,
  isGroup: true,
})

const channelEntry = (server: Server, id: number, name: string): Entry => ({
  kind: 'channel',
  id,
  serverId: server.id,
  title: `#${name}`,
  context: server.name,
  avatar: null,
  isGroup: true,
})

/** Without its detail a server tells which channels are muted, but not their names. */
function mutedChannels(server: Server, detail: ServerDetail | undefined, now: number): MuteEntry[] {
  if (detail) {
    return detail.channels.flatMap(({ id, name, mutedUntil }) =>
      entryIfMuted(mutedUntil, now, channelEntry(server, id, name)),
    )
  }
  return Object.entries(server.mutedChannels ?? {}).flatMap(([id, mute]) =>
    entryIfMuted(mute, now, channelEntry(server, Number(id), '…')),
  )
}

export function serversMissingChannelNames(
  servers: Server[],
  details: Details,
  now = serviceNow(),
): number[] {
  return servers
    .filter(({ id }) => !details[id])
    .filter(({ mutedChannels: mutes }) => Object.values(mutes ?? {}).some((mute) => isMuted(mute, now)))
    .map(({ id }) => id)
}
