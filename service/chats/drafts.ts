/*
 * Turns the raw fields of a send request into a record that storeMessage can take, or refuses the
 * request as a whole. The text, the file, the reply and the extras are read in turn by small
 * readers, which give a value, give null for something absent, or refuse. Mentions are worked out
 * from the text and the caller's scope, not taken from the request. Nothing is stored here, and
 * the result has no id or time yet.
 */
import {
  type GifItem,
  LIMITS,
  type Mention,
  type MessageMeta,
  type ServerRole,
  type VoiceMeta,
} from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import type { Fields } from '../base/fields'
import { refuse } from '../base/refusal'
import type { Account, Chat, Room } from '../base/world'
import { isFileAddress } from '../files/fileAddress'
import { gifById } from '../files/gifs'
import { messageIn, type NewMessage } from './messageStore'

const MAX_CONTENT = 8000
const KINDS = ['text', 'image', 'video', 'file'] as const
const LONGEST_VOICE_S = 7200

/** Who and what the text may mention. */
export interface MentionScope {
  people: Account[]
  roles: ServerRole[]
  everyone: boolean
}

/** Reads a message that somebody wants to send; what makes no sense is refused. */
export function readDraft(
  sender: Account,
  body: Fields,
  place: Chat | Room,
  scope: MentionScope,
): NewMessage {
  // System lines are not in the list, so a request for one is refused as invalid.
  const type = KINDS.find((kind) => kind === body.raw('type')) ?? invalid()
  const content = textOf(body, 'content', MAX_CONTENT) ?? ''
  const fileUrl = textOf(body, 'fileUrl', 500)
  const gif = gifOf(body.inner('gif'))
  if (fileUrl !== null && !isFileAddress(fileUrl)) invalid()
  // A text needs more than blanks; the other kinds need a file, and their content may stay empty.
  if (type === 'text' ? content.trim() === '' : fileUrl === null)
    refuse(400, 'channel.errEmpty', { code: 'empty' })
  // A reply to a message that is not in this place is sent as a plain message, not refused.
  const replyTo = messageIn(place, body.optionalId('replyTo'))
  const voice = type === 'file' ? voiceOf(body.inner('voice')) : null
  const found = mentionsIn(content, scope)
  const meta: MessageMeta = {
    ...(found.length > 0 && { mentions: found }),
    ...(voice && { voice }),
    ...(gif && { gif }),
  }
  return {
    senderId: sender.user.id,
    clientId: textOf(body, 'clientId', LIMITS.clientId),
    type,
    content,
    fileUrl: type === 'text' ? null : fileUrl,
    fileName: type === 'text' ? null : textOf(body, 'fileName', 300),
    fileSize: type === 'text' ? null : sizeOf(body.raw('fileSize')),
    replyTo: replyTo?.id ?? null,
    forwardedFromName: textOf(body, 'forwardedFromName', 100),
    albumId: type === 'image' || type === 'video' ? textOf(body, 'albumId', 60) : null,
    meta: Object.keys(meta).length > 0 ? meta : null,
  }
}

/** Finds "@username", "@role name", "@everyone" and "@here". */
export function mentionsIn(text: string, scope: MentionScope): Mention[] {
  const names: { word: string; mention: Pick<Mention, 'n' | 'u' | 'r' | 'e' | 'c'> }[] = [
    ...scope.people.map((account) => ({
      word: account.user.username,
      mention: { n: nameOf(account), u: account.user.id },
    })),
    ...scope.roles.map((role) => ({
      word: role.name,
      mention: { n: role.name, r: role.id, ...(role.color ? { c: role.color } : {}) },
    })),
    ...(scope.everyone
      ? (['everyone', 'here'] as const).map((word) => ({ word, mention: { n: word, e: word } }))
      : []),
  ]
  names.sort((one, other) => other.word.length - one.word.length)
  const found: Mention[] = []
  // An @ right after a letter, digit, underscore or another @ starts no mention, so "a@omid" is
  // passed over.
  for (const { index } of text.matchAll(/(?<![\p{L}\p{N}_@])@/gu)) {
    const rest = text.slice(index + 1).toLowerCase()
    const named = names.find(
      ({ word }) => rest.startsWith(word.toLowerCase()) && !/^[\p{L}\p{N}_]/u.test(rest.slice(word.length)),
    )
    if (named) found.push({ o: index, l: named.word.length + 1, ...named.mention })
  }
  return found
}

function gifOf(choice: Fields | null): GifItem | null {
  return choice && (gifById(choice.text('id')) ?? invalid())
}

function invalid(): never {
  return refuse(400, 'channel.sendFailed', { code: 'invalid' })
}

function textOf(body: Fields, name: string, most: number): string | null {
  const value = body.raw(name) ?? null
  if (value === null || (typeof value === 'string' && value.length <= most)) return value
  return invalid()
}

function sizeOf(value: unknown): number | null {
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= 0 ? value : null
}

function voiceOf(voice: Fields | null): VoiceMeta | null {
  const seconds = voice?.raw('duration')
  // Written as a negated range so that NaN fails too.
  if (typeof seconds !== 'number' || !(seconds >= 0.3 && seconds <= LONGEST_VOICE_S)) return null
  const wave = voice?.raw('waveform')
  // A malformed waveform is dropped while the voice message itself stays.
  const isWave = typeof wave === 'string' && /^[\w+/]{1,172}={0,2}$/.test(wave)
  return { d: Math.round(seconds * 10) / 10, ...(isWave ? { w: wave } : {}) }
}
