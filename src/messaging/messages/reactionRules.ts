import type { Message as WireMessage, Path, ReactionCount } from '@/core/protocol'
import type { EventPayload } from '@/messaging/eventPayload'
import type { Message } from './records'

type ReactionEvent = EventPayload<'channel:reaction'>

const MAX_KINDS = 20

/** A server's own emoji as messages and reactions write it: "<:name:id>", animated "<a:name:id>". */
export const EMOJI_TOKEN = '<(a?):([A-Za-z0-9_]{2,32}):([0-9]{1,18})>'

const WHOLE_TOKEN = new RegExp(`^${EMOJI_TOKEN}$`)

interface ServerEmoji {
  animated: boolean
  name: string
  id: string
}

const wholeNumber = (value: unknown) => Math.floor(Number(value)) || 0

function readCounts(items: readonly unknown[]): ReactionCount[] {
  const counts = new Map<string, ReactionCount>()
  for (const item of items) {
    if (counts.size === MAX_KINDS) break
    const { e, n, me }: { e?: unknown; n?: unknown; me?: unknown } = Object(item)
    const emoji = typeof e === 'string' ? e.trim() : ''
    const total = wholeNumber(n)
    if (emoji && total > 0 && !counts.has(emoji)) counts.set(emoji, { e: emoji, n: total, me: me === true })
  }
  return [...counts.values()]
}

/** A channel message as the stores hold it: its counts stand apart from the single reactions of chats. */
export function withReactionCounts(message: WireMessage): Message {
  if (!Array.isArray(message?.reactions)) return message as Message
  const { reactions, ...rest } = message
  return { ...rest, reactionCounts: readCounts(reactions) }
}

/** Puts the count of one kind into the list; without a total the kind goes. */
function withCount(counts: ReactionCount[], next: ReactionCount): ReactionCount[] {
  const index = counts.findIndex((count) => count.e === next.e)
  const held = counts[index]
  if (!held) return next.n > 0 ? [...counts, next] : counts
  if (next.n <= 0) return counts.filter((count) => count !== held)
  return held.n === next.n && held.me === next.me ? counts : counts.with(index, next)
}

/** The total of the service always wins over the local count. */
export function applyReactionEvent(
  counts: ReactionCount[] = [],
  event: Pick<ReactionEvent, 'e' | 'n' | 'userId' | 'on'>,
  myId?: number | null,
): ReactionCount[] {
  if (typeof event.e !== 'string' || !event.e) return counts
  const isMine = !!myId && Number(event.userId) === myId
  const me = isMine ? !!event.on : counts.some((count) => count.e === event.e && count.me)
  return withCount(counts, { e: event.e, n: wholeNumber(event.n), me })
}

export function toggleMine(counts: ReactionCount[] = [], emoji: string, on: boolean): ReactionCount[] {
  const held = counts.find((count) => count.e === emoji)
  if ((held?.me ?? false) === on) return counts
  return withCount(counts, { e: emoji, n: (held?.n ?? 0) + (on ? 1 : -1), me: on })
}

export function serverEmojiOf(text: string | null | undefined): ServerEmoji | null {
  const [, animated, name, id] = WHOLE_TOKEN.exec(text ?? '') ?? []
  return name && id ? { animated: animated === 'a', name, id } : null
}

/** Ids have up to 18 digits, more than a number holds. */
export const serverEmojiPath = (id: string): Path => `/uploads/emojis/${id.replace(/^0+(?=\d)/, '')}.webp`
