import type { ChatMember, Mention, MessageMeta, ServerMember, ServerRole } from '@/core/protocol'
import { textOf } from '@/core/unknownValues'
import { memberName } from '@/messaging/channels/serverRecords'
import { accentA, whiteA } from '@/ui/theme'

export interface MentionMember {
  id: number
  username: string
  /** As shown. */
  name: string
  avatar: string | null
  online: boolean
  isBot?: boolean
}

type MentionRole = Pick<ServerRole, 'id' | 'name' | 'color' | 'mentionable' | 'isDefault'>

/** `s`: how well the candidate fits, 0 the best. */
export type MentionCandidate =
  | { kind: 'user'; s: number; m: MentionMember }
  | { kind: 'role'; s: number; r: MentionRole }
  | { kind: 'special'; word: 'everyone' | 'here' }

interface MentionQuery {
  /** Index of the "@". */
  start: number
  /** The caret. */
  end: number
  query: string
}

interface MentionSegment {
  text: string
  mention?: Mention
}

const MAX_ROLES = 3
const SPECIAL_WORDS = ['everyone', 'here'] as const

const byName = new Intl.Collator().compare

/** An "@" that begins a word, and what was typed behind it. */
const QUERY = /(?:^|[^\p{L}\p{N}_@])(@([\p{L}\p{N}_.-]{0,32}))$/u

/** One form for the letters that Persian and Arabic keyboards write differently. */
const fold = (text: string | null | undefined): string =>
  (text ?? '')
    .toLocaleLowerCase()
    .replace(/[\u064a\u0649]/g, '\u06cc')
    .replaceAll('\u0643', '\u06a9')

export function mentionQuery(text: string, caret?: number | null): MentionQuery | null {
  if (typeof text !== 'string') return null
  const end = Number.isInteger(caret) ? Math.min(Math.max(Number(caret), 0), text.length) : text.length
  const [, token, query] = QUERY.exec(text.slice(0, end)) ?? []
  return token === undefined || query === undefined ? null : { start: end - token.length, end, query }
}

/** 0 for a field that begins with the query, 1 for a word that does, 2 for the query within, -1 for none. */
function score(query: string, fields: (string | null)[]): number {
  if (!query) return 0
  const ranks = fields.map(fold).map((field) => {
    if (field.startsWith(query)) return 0
    if (field.split(/[\s_.-]+/).some((word) => word.startsWith(query))) return 1
    return field.includes(query) ? 2 : Infinity
  })
  const best = Math.min(...ranks)
  return Number.isFinite(best) ? best : -1
}

function matchingUsers(query: string, members: readonly MentionMember[]) {
  return members
    .filter((member) => member.username && !member.isBot)
    .map((m) => ({
      kind: 'user' as const,
      s: score(query, [m.name, m.username]),
      m,
      by: fold(m.name || m.username),
    }))
    .filter(({ s }) => s >= 0)
    .sort((a, b) => a.s - b.s || Number(b.m.online) - Number(a.m.online) || byName(a.by, b.by))
    .map(({ kind, s, m }) => ({ kind, s, m }))
}

function matchingRoles(query: string, roles: readonly MentionRole[], anyRole: boolean) {
  return mentionRolesOf(roles)
    .filter((role) => role.name && (role.mentionable || anyRole))
    .map((r) => ({ kind: 'role' as const, s: score(query, [r.name]), r }))
    .filter(({ s }) => s >= 0)
    .sort((a, b) => a.s - b.s)
}

/** The special words always keep their places, then roles; people fill what is left. */
export function mentionCandidates({
  query = '',
  members = [],
  roles = [],
  everyone = false,
  anyRole = false,
  limit = 9,
}: {
  query?: string
  members?: readonly MentionMember[]
  roles?: readonly MentionRole[]
  everyone?: boolean
  /** The user may mention roles that others may not. */
  anyRole?: boolean
  limit?: number
}): MentionCandidate[] {
  const folded = fold(query)
  const words = everyone ? SPECIAL_WORDS.filter((word) => word.startsWith(folded)) : []
  const specials = words.map((word) => ({ kind: 'special' as const, word }))
  const room = Math.max(0, limit - specials.length)
  const takenRoles = matchingRoles(folded, roles, anyRole).slice(0, Math.min(MAX_ROLES, room))
  const users = matchingUsers(folded, members).slice(0, room - takenRoles.length)
  return [...users, ...takenRoles, ...specials].slice(0, limit)
}

export function mentionToken(candidate: MentionCandidate | null | undefined): string {
  switch (candidate?.kind) {
    case 'user':
      return `@${candidate.m.username}`
    case 'role':
      return `@${candidate.r.name}`
    case 'special':
      return `@${candidate.word}`
    default:
      return ''
  }
}

export function insertMention(
  text: string,
  { start, end }: Pick<MentionQuery, 'start' | 'end'>,
  token: string,
): { text: string; caret: number } {
  const rest = text.slice(end)
  const inserted = /^\s/.test(rest) ? token : `${token} `
  return { text: text.slice(0, start) + inserted + rest, caret: start + inserted.length }
}

export function groupMentionMembers(members: readonly ChatMember[]): MentionMember[] {
  return members
    .filter((member) => member.username && !member.isBot)
    .map((member) => ({
      id: Number(member.id),
      username: member.username,
      name: member.displayName || member.username,
      avatar: member.avatar || null,
      online: !!member.isOnline,
    }))
}

export function serverMentionMembers(members: readonly ServerMember[]): MentionMember[] {
  return members
    .filter((member) => member.username && !member.isBot)
    .map((member) => ({
      id: Number(member.userId),
      username: member.username,
      name: memberName(member),
      avatar: member.avatar || null,
      online: !!member.isOnline,
    }))
}

export function mentionRolesOf<Role extends Pick<ServerRole, 'isDefault'>>(roles: readonly Role[]): Role[] {
  return roles.filter((role) => !role.isDefault)
}

const mentionsIn = (meta: MessageMeta | null | undefined): Mention[] =>
  Array.isArray(meta?.mentions)
    ? meta.mentions.filter((mention) => mention && typeof mention === 'object')
    : []

function validMentions(text: string, meta: MessageMeta | null | undefined): Mention[] {
  return mentionsIn(meta)
    .filter(({ o, l }) => Number.isInteger(o) && Number.isInteger(l) && o >= 0 && l > 1)
    .filter(({ o, l }) => o + l <= text.length && text[o] === '@')
    .sort((a, b) => a.o - b.o)
}

export function mentionSegments(
  text: string | null | undefined,
  meta: MessageMeta | null | undefined,
): MentionSegment[] {
  const whole = typeof text === 'string' ? text : ''
  const segments: MentionSegment[] = []
  let cursor = 0
  for (const mention of validMentions(whole, meta)) {
    const { o, l } = mention
    if (o < cursor) continue
    if (o > cursor) segments.push({ text: whole.slice(cursor, o) })
    segments.push({ text: whole.slice(o, o + l), mention })
    cursor = o + l
  }
  if (cursor < whole.length) segments.push({ text: whole.slice(cursor) })
  return segments
}

export function mentionsMe(
  meta: MessageMeta | null | undefined,
  myId: number | null | undefined,
  myRoleIds: readonly number[] = [],
): boolean {
  if (!myId) return false
  return mentionsIn(meta).some(
    ({ e, u, r }) => !!e || (u != null && Number(u) === myId) || (r != null && myRoleIds.includes(Number(r))),
  )
}

/** The words on a pill; `nameOf` gives the name that the user knows someone by. */
export function mentionLabel(
  mention: Mention | null | undefined,
  nameOf?: (userId: number) => string | null | undefined,
): string {
  if (!mention) return ''
  if (mention.e) return `@${mention.e}`
  if (mention.u != null) return `@${nameOf?.(Number(mention.u)) || mention.n || ''}`.trim()
  return mention.r == null ? '' : `@${mention.n || ''}`
}

/** "#rgb" or "#rrggbb" as six lower-case digits. */
function hexDigits(color: string | undefined): string | null {
  const digits = /^#([0-9a-f]{3}|[0-9a-f]{6})$/i.exec(textOf(color).trim())?.[1]?.toLowerCase()
  if (!digits) return null
  return digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
}

const rgbOf = (digits: string) => [0, 2, 4].map((at) => parseInt(digits.slice(at, at + 2), 16)).join(',')

export function mentionPillColors(
  mention: Mention,
  isOwnBubble: boolean,
  accent: string,
): { color?: string; backgroundColor: string } {
  if (isOwnBubble) return { backgroundColor: whiteA(0.22) }
  const role = mention.r == null ? null : hexDigits(mention.c)
  const base = role ?? hexDigits(accent)
  return {
    color: role ? `#${role}` : accent,
    backgroundColor: base ? `rgba(${rgbOf(base)},0.18)` : accentA(0.18),
  }
}
