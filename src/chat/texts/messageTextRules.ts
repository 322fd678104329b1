import { allMatches } from '@/core/allMatches'
import type { MessageMeta } from '@/core/protocol'
import { EMOJI_TOKEN } from '@/messaging/messages/reactionRules'
import type { Message } from '@/messaging/messages/records'

/** Emoji that a server made, as they stand in texts. */
export const EMOJI_TOKEN_RE = new RegExp(EMOJI_TOKEN, 'g')

const MOST_BIG_EMOJI = 3

type EmojiMap = NonNullable<MessageMeta['emojis']>

export type EmojiSegment =
  { kind: 'text'; text: string } | { kind: 'emoji'; id: string; name: string; animated: boolean }

export function emojisOf(meta: MessageMeta | null | undefined): EmojiMap | null {
  const emojis = meta?.emojis
  return emojis && typeof emojis === 'object' && !Array.isArray(emojis) ? emojis : null
}

/** Cuts a text at the emoji that its message knows; an unknown one stays as ":name:". */
export function splitEmojis(
  text: string | null | undefined,
  emojis: EmojiMap | null | undefined,
): EmojiSegment[] {
  const segments: EmojiSegment[] = []
  const whole = text ?? ''
  let pending = ''
  let cursor = 0
  const flush = () => {
    if (pending) segments.push({ kind: 'text', text: pending })
    pending = ''
  }
  for (const match of allMatches(whole, EMOJI_TOKEN_RE)) {
    const [token, mark, name = '', id = ''] = match
    pending += whole.slice(cursor, match.index)
    cursor = match.index + token.length
    const known = emojis && Object.hasOwn(emojis, id) ? emojis[id] : undefined
    if (known) {
      flush()
      segments.push({ kind: 'emoji', id, name: known.n || name, animated: known.a ?? mark === 'a' })
    } else {
      pending += `:${name}:`
    }
  }
  pending += whole.slice(cursor)
  flush()
  return segments
}

/** For previews of one line. */
export function decodeEmojiTokens(text: string | null | undefined): string {
  return (text ?? '').replace(EMOJI_TOKEN_RE, ':$2:')
}

/** How many emoji make up the whole message, 0 when it is not drawn large. */
export function bigEmojiCount(segments: readonly EmojiSegment[]): number {
  const hasWords = segments.some((segment) => segment.kind === 'text' && segment.text.trim())
  const count = segments.filter((segment) => segment.kind === 'emoji').length
  return hasWords || count > MOST_BIG_EMOJI ? 0 : count
}

/** In chats only albums have captions; a lone file's content is its name. */
export function mediaCaption(
  message: Pick<Message, 'type' | 'content' | 'albumId' | 'fileName'>,
  contentIsCaption: boolean,
): string {
  const { type, albumId, fileName } = message
  const content = message.content ?? ''
  if (type === 'text' || type === 'system') return ''
  if (albumId && (type === 'image' || type === 'video')) return content
  const words = content.trim()
  return contentIsCaption && words && words !== (fileName ?? '').trim() ? content : ''
}
