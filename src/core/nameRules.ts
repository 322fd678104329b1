import type { Contact } from './protocol'

type UserId = number | null | undefined

/** The names by which the signed-in user knows others, by user id. */
export interface NameMaps {
  nicknames?: Record<number, string>
  /** As saved in the contacts. */
  saved?: Record<number, string>
  /** What those contacts call themselves. */
  own?: Record<number, string | null>
}

function trimmed(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}

function lookUp(names: Record<number, string | null> | undefined, userId: UserId): string {
  return userId == null ? '' : trimmed(names?.[userId])
}

/** The name to show for someone; `given` is what they call themselves where it is known. */
export function pickName(userId: UserId, fallback: string, maps: NameMaps, given?: string | null): string {
  return lookUp(maps.nicknames, userId) || lookUp(maps.saved, userId) || trimmed(given) || fallback
}

/** As `pickName`, with their own name to show beside it, if that is another one. */
export function pickNameWithOwn(
  userId: UserId,
  fallback: string,
  maps: NameMaps,
): { name: string; own: string | null } {
  const nickname = lookUp(maps.nicknames, userId)
  const saved = nickname ? '' : lookUp(maps.saved, userId)
  const name = nickname || saved || fallback
  const own = nickname ? trimmed(fallback) : saved && lookUp(maps.own, userId)
  return { name, own: own && own !== name ? own : null }
}

export function savedNameOf(
  contact: Partial<Pick<Contact, 'firstName' | 'lastName' | 'phone'>> | null | undefined,
): string {
  if (!contact) return ''
  const name = [trimmed(contact.firstName), trimmed(contact.lastName)].filter(Boolean).join(' ')
  return name || trimmed(contact.phone)
}
