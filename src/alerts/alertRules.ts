import type { Conversation, Mute, Server, ServerDetail } from '@/core/protocol'
import { formatClock, parseUtc } from '@/i18n/format'
import { t } from '@/i18n/text'
import { readCallRecord } from '@/messaging/messages/systemEventText'
import { isMuted, muteEndMs } from '@/messaging/muteRules'

export const MESSAGE_ALERT_GAP_MS = 600

interface Circumstances {
  isOwn: boolean
  /** The user does not want to be disturbed. */
  busy: boolean
  onScreen: boolean
  inCall: boolean
}

const isWelcome = ({ isOwn, busy, onScreen, inCall }: Circumstances) =>
  !isOwn && !busy && !onScreen && !inCall

export const chatMessageAlerts = (now: Circumstances & { muted: boolean; callStart: boolean }): boolean =>
  isWelcome(now) && !now.muted && !now.callStart

export const channelMessageAlerts = (
  now: Circumstances & { light: boolean; channelMuted: boolean; serverMuted: boolean },
): boolean => isWelcome(now) && !now.light && !now.channelMuted && !now.serverMuted

/** No mute silences a mention. */
export const mentionAlerts = isWelcome

/** A starting call rings by itself. */
export const isCallStartLine = (type: string, content: unknown): boolean =>
  type === 'system' && readCallRecord(content)?.event === 'call_started'

/** A message and its mention come as two events with one id, and sound once. */
export function createNotifyOnce(size = 200): (messageId: unknown) => boolean {
  const known = new Set<number>()
  return (messageId) => {
    const id = Number(messageId)
    if (!id) return true
    if (known.has(id)) return false
    known.add(id)
    const [oldest] = known
    if (known.size > size && oldest !== undefined) known.delete(oldest)
    return true
  }
}

/** null: silence. */
export function planAlert(
  { messageSound, messageVibrate }: { messageSound: boolean; messageVibrate: boolean },
  now: number,
  lastAt: number,
): { sound: boolean; vibrate: boolean; at: number } | null {
  const isTooSoon = now >= lastAt && now - lastAt < MESSAGE_ALERT_GAP_MS
  if (isTooSoon || (!messageSound && !messageVibrate)) return null
  return { sound: messageSound, vibrate: messageVibrate, at: now }
}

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
  now = Date.now(),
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

export function serversMissingChannelNames(servers: Server[], details: Details, now = Date.now()): number[] {
  return servers
    .filter(({ id }) => !details[id])
    .filter(({ mutedChannels: mutes }) => Object.values(mutes ?? {}).some((mute) => isMuted(mute, now)))
    .map(({ id }) => id)
}

/** '' when nothing is muted any more. */
export function muteHint(mute: Mute | undefined, now = Date.now()): string {
  const end = muteEndMs(mute)
  if (end <= now) return ''
  if (end === Infinity) return t('chats.mutedForever')
  const isToday = parseUtc(mute)?.toDateString() === new Date(now).toDateString()
  // A mute with an end lasts a day at most, so another date is tomorrow.
  return t(isToday ? 'chats.mutedUntil' : 'chats.mutedUntilTomorrow', { time: formatClock(mute) })
}

/** When the next mute ends by itself; infinite when none does. */
export function nextMuteEnd(rows: { mutedUntil?: Mute }[], now = Date.now()): number {
  return Math.min(Infinity, ...rows.map((row) => muteEndMs(row.mutedUntil)).filter((end) => end > now))
}
