import { without } from '@/core/keepSame'
import type { Badges } from '@/core/protocol'
import { clip } from '@/core/textCut'
import { readId } from '@/core/unknownValues'
import { BADGE_COLORS, tagColors } from './userTagColors'

/** One tag as it is drawn beside a name. */
export interface BadgeDef {
  id: string
  tag: string
  color: string
}

export interface BadgeState {
  /** By user: the ids of their badges, never an empty list. */
  holders: Record<number, string[]>
  defs: BadgeDef[]
}

export const BUILTIN_TAGS: readonly BadgeDef[] = [
  { id: 'admin', tag: 'ADMIN', color: tagColors.admin },
  { id: 'streamer', tag: 'STREAMER', color: tagColors.streamer },
  { id: 'plus', tag: 'PLUS', color: tagColors.plus },
]

/** Shared, so that nobody is drawn again for having no tags. */
export const NO_TAGS: readonly BadgeDef[] = Object.freeze([])

const TAG_LENGTH = 14
const ID_LENGTH = 40
const IDS_EACH = 40

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

function cleanIds(value: unknown): string[] {
  if (!Array.isArray(value)) return []
  return [...new Set(value.filter(isText))].filter((id) => id.length <= ID_LENGTH).slice(0, IDS_EACH)
}

export function cleanDefs(value: unknown): BadgeDef[] {
  if (!Array.isArray(value)) return []
  const isNew = (def: Partial<BadgeDef> | null) =>
    isText(def?.id) && isText(def.tag) && !BUILTIN_TAGS.some(({ id }) => id === def.id)
  return (value as BadgeDef[]).filter(isNew).map(({ id, tag, color }) => ({
    id,
    tag: clip(tag, TAG_LENGTH),
    color: BADGE_COLORS.includes(color) ? color : tagColors.other,
  }))
}

export function badgesFromList(reply: Partial<Badges> | null | undefined): BadgeState {
  const holders: BadgeState['holders'] = {}
  for (const [key, value] of Object.entries(reply?.badges ?? {})) {
    const ids = cleanIds(value)
    if (readId(key) && ids.length) holders[readId(key)] = ids
  }
  return { holders, defs: cleanDefs(reply?.defs) }
}

export function applyBadgeChange(
  state: BadgeState,
  change: { userId?: unknown; badges?: unknown } | null | undefined,
): BadgeState {
  const userId = readId(change?.userId)
  if (!userId) return state
  const ids = cleanIds(change?.badges)
  return {
    ...state,
    holders: ids.length ? { ...state.holders, [userId]: ids } : without(state.holders, [userId]),
  }
}

const made = new WeakMap<string[], { defs: BadgeDef[]; tags: readonly BadgeDef[] }>()

/** The same list as before while neither the user's badges nor the definitions change. */
export function tagsOf(state: BadgeState, userId: number | null | undefined): readonly BadgeDef[] {
  const ids = userId ? state.holders[userId] : undefined
  if (!ids) return NO_TAGS
  const last = made.get(ids)
  if (last?.defs === state.defs) return last.tags
  const held = [...BUILTIN_TAGS, ...state.defs].filter(({ id }) => ids.includes(id))
  const tags = held.length ? held : NO_TAGS
  made.set(ids, { defs: state.defs, tags })
  return tags
}
