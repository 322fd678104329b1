/*
 * Builds what clients get to see from stored messages: full views, reply previews and search hits.
 * Names, seen marks and previews are looked up anew on each call, so they follow the current state
 * of accounts, seats and quoted messages. What depends on the viewer is worked out from the
 * viewer's id.
 */
import type { Message, ReactionCount, ReplyPreview, SearchHit } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import type { Service } from '../base/service'
import type { Chat, Room, StoredMessage } from '../base/world'
import { isRoom, messageIn } from './messageStore'

/** A message as this user sees it; `viewerId` null: as everybody does, for events. */
export function messageView(
  service: Service,
  place: Chat | Room,
  message: StoredMessage,
  viewerId: number | null,
): Message {
  const sender = service.world.accounts.get(message.senderId)
  const inRoom = isRoom(place)
  // Without a viewer, isSeen and listened come out false. A channel's reactions are then left out,
  // because their counts say whether the viewer took part; a chat gives its plain list to
  // everybody.
  return {
    id: message.id,
    ...(inRoom ? { channelId: place.id } : { conversationId: place.id }),
    ...(message.clientId === null ? {} : { clientId: message.clientId }),
    senderId: message.senderId,
    senderUsername: sender?.user.username ?? '',
    senderName: sender ? nameOf(sender) : '',
    senderAvatar: sender?.user.avatar ?? null,
    // All bots but the music bot are apps that people bring.
    ...(sender?.kind === 'bot' ? { senderIsBot: true, ...(message.meta?.bot ? {} : { botApp: true }) } : {}),
    type: message.type,
    content: message.content,
    fileUrl: message.fileUrl,
    fileName: message.fileName,
    fileSize: message.fileSize,
    replyTo: message.replyTo,
    replyPreview: replyPreview(service, place, message.replyTo),
    forwardedFromName: message.forwardedFromName,
    albumId: message.albumId,
    isDeleted: message.isDeleted,
    isEdited: message.isEdited,
    isSeen: !inRoom && message.senderId === viewerId && isSeen(service, place, message),
    listened: viewerId !== null && isListened(message, viewerId),
    ...(inRoom && viewerId === null
      ? {}
      : { reactions: inRoom ? reactionCounts(message, viewerId) : message.reactions }),
    ...(message.isPinned ? { pinned: true as const } : {}),
    meta: message.meta,
    createdAt: message.createdAt,
  }
}

/**
 * Finds messages whose text contains the query, in the order they are handed in, so the caller
 * decides whether new or old ones come first.
 */
export function searchHits(
  service: Service,
  messages: Iterable<StoredMessage>,
  query: string,
  most = 50,
): SearchHit[] {
  const wanted = folded(query)
  const hits: SearchHit[] = []
  // A blank query would be contained in every text, so it finds nothing instead.
  if (wanted === '') return hits
  for (const message of messages) {
    if (message.isDeleted || message.type === 'system' || !folded(message.content).includes(wanted)) continue
    const sender = service.world.accounts.get(message.senderId)
    const { id, content, createdAt, senderId } = message
    hits.push({ id, content, createdAt, senderId, senderName: sender ? nameOf(sender) : '' })
    // Stops pulling from the source once there are enough hits, which spares a lazy one the rest
    // of its walk.
    if (hits.length === most) break
  }
  return hits
}

/** For comparing texts: Arabic letters as Persian ones, no joiners, no capitals. */
export function folded(text: string): string {
  return text
    .trim()
    .toLowerCase()
    .replace(/[يى]/g, 'ی')
    .replace(/ك/g, 'ک')
    .replace(/\u200c/g, '')
}

function replyPreview(service: Service, place: Chat | Room, replyTo: number | null): ReplyPreview | null {
  // A deleted message still gives a preview, with empty content and its mark; null means the reply
  // has no target in this place.
  const quoted = messageIn(place, replyTo)
  if (!quoted) return null
  const sender = service.world.accounts.get(quoted.senderId)
  const { id, type, content, isDeleted } = quoted
  return { id, senderName: sender ? nameOf(sender) : '', type, content, isDeleted }
}

function isSeen(service: Service, chat: Chat, message: StoredMessage): boolean {
  // One other member who has read this far is enough, but those who keep their reading private
  // don't count.
  return [...chat.members].some(
    ([userId, seat]) =>
      userId !== message.senderId &&
      seat.readId >= message.id &&
      service.world.accounts.get(userId)?.user.readReceipts === true,
  )
}

function isListened(message: StoredMessage, viewerId: number): boolean {
  if (!message.meta?.voice) return false
  // Senders learn whether anybody has played their voice message, others whether they have
  // themselves.
  return message.senderId === viewerId ? message.playedBy.length > 0 : message.playedBy.includes(viewerId)
}

function reactionCounts(message: StoredMessage, viewerId: number | null): ReactionCount[] {
  const counts = new Map<string, ReactionCount>()
  for (const { emoji, userId } of message.reactions) {
    const count = counts.get(emoji) ?? { e: emoji, n: 0, me: false }
    // If users 1 and 2 both react with 👍, viewer 2 gets n 2 and me true. Emojis keep the order of
    // their first use.
    counts.set(emoji, { e: emoji, n: count.n + 1, me: count.me || userId === viewerId })
  }
  return [...counts.values()]
}
