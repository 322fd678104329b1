import type { ServerDetail } from '@/core/protocol'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { useChannels } from '@/messaging/channels/channelsStore'
import { serverOfChannel } from '@/messaging/channels/heldServerRules'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import { buildQueue, refreshQueue } from './queueRules'
import type { Track } from './trackRules'

/** The chat that an origin names; null for a message of none. */
export function placeOf(origin: string): { kind: 'conv' | 'ch'; id: number } | null {
  const [kind, id] = origin.split(':')
  return (kind === 'conv' || kind === 'ch') && Number(id) > 0 ? { kind, id: Number(id) } : null
}

/** The messages of the track's chat that are loaded now. */
function loadedMessages(origin: string): readonly Message[] | undefined {
  const place = placeOf(origin)
  if (!place) return undefined
  return (place.kind === 'conv' ? useChat : useChannels).getState().messages[place.id]
}

function freshQueue({ origin, kind }: Track): Track[] | null {
  const messages = loadedMessages(origin)
  return messages?.length ? buildQueue(messages, origin, kind, absoluteUrl) : null
}

/** The tracks around this one; it alone when its message is not loaded. */
export const queueAround = (track: Track): Track[] => refreshQueue([track], freshQueue(track), track.key)

/** The stored queue with what has come to the chat since, and without what was deleted. */
export const liveQueue = (track: Track | null, queue: Track[]): Track[] =>
  track ? refreshQueue(queue, freshQueue(track), track.key) : queue

type ChatRoute = { kind: 'conv'; id: number } | { kind: 'ch'; id: number; serverId: number }

export function chatRouteOf(
  origin: string,
  originServer: number | null,
  details: Record<number, ServerDetail>,
): ChatRoute | null {
  const place = placeOf(origin)
  if (!place) return null
  if (place.kind === 'conv') return { kind: 'conv', id: place.id }
  const serverId = originServer ?? serverOfChannel(details, place.id)
  return serverId ? { kind: 'ch', id: place.id, serverId } : null
}
