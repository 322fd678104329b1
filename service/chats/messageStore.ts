/*
 * Keeps the messages of chats and channels in memory and finds them again. Each place holds an
 * array sorted by id, and looking up, paging and walking back all rely on that order. It holds
 * because ids come from one rising counter and new messages are appended. A deleted message is
 * emptied instead of taken out, so replies and pages that refer to its id still work.
 */
import type { Service } from '../base/service'
import type { Chat, Room, StoredMessage, World } from '../base/world'

export type NewMessage = Pick<StoredMessage, 'senderId' | 'type' | 'content'> & Partial<StoredMessage>

/** Stores a message in its chat or channel. Its sender has read everything up to it. */
export function storeMessage(service: Service, place: Chat | Room, draft: NewMessage): StoredMessage {
  const { world, clock } = service
  // The counter is shared by all places, so ids within one place rise but have gaps.
  world.lastId.message += 1
  const message: StoredMessage = {
    clientId: null,
    fileUrl: null,
    fileName: null,
    fileSize: null,
    replyTo: null,
    forwardedFromName: null,
    albumId: null,
    isDeleted: false,
    isEdited: false,
    isPinned: false,
    reactions: [],
    playedBy: [],
    meta: null,
    createdAt: clock.time(),
    ...draft,
    ...(isRoom(place) ? { channelId: place.id } : { conversationId: place.id }),
    id: world.lastId.message,
  }
  place.messages.push(message)
  // Remembered under sender and client id, so that sentBefore can find the message when it is sent
  // again.
  if (message.clientId !== null) world.sent.set(sentKey(message.senderId, message.clientId), message)
  markRead(world, place, message.senderId, message.id)
  return message
}

/** The message this sender already sent under that client id. */
export function sentBefore(world: World, senderId: number, clientId: unknown): StoredMessage | null {
  return typeof clientId === 'string' ? (world.sent.get(sentKey(senderId, clientId)) ?? null) : null
}

export function messageIn(place: Chat | Room, id: number | null): StoredMessage | null {
  if (id === null) return null
  // The first message above id - 1 is the wanted one or a later one. With ids 3, 5, 9, asking for
  // 5 finds it, while 6 lands on 9 and gives null.
  const message = place.messages[firstIndexAbove(place.messages, id - 1)]
  return message?.id === id ? message : null
}

/** Empties a message; its id and place stay. */
export function emptyMessage(message: StoredMessage): void {
  Object.assign(message, {
    isDeleted: true,
    content: '',
    fileUrl: null,
    fileName: null,
    fileSize: null,
    meta: null,
    albumId: null,
    isPinned: false,
    reactions: [],
  })
}

interface PageRequest {
  limit: number
  before: number | null
  after: number | null
  /** Messages up to this id are hidden. */
  above: number
}

/** Messages in rising order: after an id the oldest ones, else the newest ones. */
export function pageOf(messages: StoredMessage[], request: PageRequest): StoredMessage[] {
  const { limit, before, after, above } = request
  const start = firstIndexAbove(messages, Math.max(above, after ?? 0))
  const end = before === null ? messages.length : firstIndexAbove(messages, before - 1)
  // With ids 1 to 10 and a limit of 3: after 4 gives 5, 6, 7; before 8 gives 5, 6, 7 as well;
  // neither gives 8, 9, 10.
  return after === null
    ? messages.slice(Math.max(start, end - limit), end)
    : messages.slice(start, Math.min(end, start + limit))
}

/** The newest messages first, until the test says stop. */
export function* newestFirst(messages: StoredMessage[], above: number): Generator<StoredMessage> {
  for (let index = messages.length - 1; index >= 0; index -= 1) {
    const message = messages[index]
    if (!message || message.id <= above) return
    yield message
  }
}

export function isRoom(place: Chat | Room): place is Room {
  return 'serverId' in place
}

export function markRead(world: World, place: Chat | Room, userId: number, messageId: number): void {
  if (isRoom(place)) {
    const seat = world.communities.get(place.serverId)?.members.get(userId)
    // The higher id wins, so a late report about an older message never turns read ones back to
    // unread.
    if (seat) seat.readIds.set(place.id, Math.max(seat.readIds.get(place.id) ?? 0, messageId))
    return
  }
  const seat = place.members.get(userId)
  if (!seat) return
  seat.readId = Math.max(seat.readId, messageId)
  seat.manualUnread = false
}

function sentKey(senderId: number, clientId: string): string {
  // The sender is part of the key, so two people may use the same client id.
  return `${senderId}:${clientId}`
}

function firstIndexAbove(messages: StoredMessage[], id: number): number {
  let low = 0
  let high = messages.length
  while (low < high) {
    // Everything before low has an id up to the given one, everything from high on a greater one;
    // the loop ends when they meet.
    const middle = (low + high) >> 1
    if ((messages[middle]?.id ?? Infinity) > id) high = middle
    else low = middle + 1
  }
  return low
}
