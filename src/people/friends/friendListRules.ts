import { pickName, type NameMaps } from '@/core/nameRules'
import type { Friendship, Person } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import type { TextKey } from '@/i18n/text'

export type FriendTab = 'online' | 'all' | 'pending'

export interface FriendLists {
  friends: Friendship[]
  /** Requests that wait for the user's answer. */
  incoming: Friendship[]
  /** The user's own requests. */
  outgoing: Friendship[]
}

export type FriendItem =
  | { kind: 'heading'; key: string; title: TextKey; count: number }
  | { kind: 'friend' | 'incoming' | 'outgoing'; key: string; row: Friendship; name: string }
  | { kind: 'empty'; key: string; text: TextKey }

type PersonKind = 'friend' | 'incoming' | 'outgoing'

const shownName = ({ id, displayName, username }: Person, names: NameMaps) =>
  pickName(id, displayName || username, names)

interface ListChoice {
  tab: FriendTab
  typed: string
  names: NameMaps
  loadFailed: boolean
}

/** What the list of a tab holds, from top to bottom. */
export function friendItems(
  { friends, incoming, outgoing }: FriendLists,
  { tab, typed, names, loadFailed }: ListChoice,
): FriendItem[] {
  const isFound = searchFor(typed)
  const section = (title: TextKey, kind: PersonKind, rows: Friendship[]): FriendItem[] => {
    const found = rows
      .map((row) => ({ kind, key: `${kind}-${row.id}`, row, name: shownName(row.user, names) }))
      .filter(({ row: { user }, name }) => isFound(name, user.displayName, user.username))
    return [{ kind: 'heading', key: title, title, count: found.length }, ...found]
  }

  if (tab === 'pending') {
    const sections = [
      section('friends.incoming', 'incoming', incoming),
      section('friends.outgoing', 'outgoing', outgoing),
    ]
    const items = sections.filter(({ length }) => length > 1).flat()
    // The three lists come together or not at all.
    const text = loadFailed && friends.length === 0 ? 'friends.loadFailed' : 'friends.empty'
    return items.length > 0 ? items : [{ kind: 'empty', key: 'empty', text }]
  }
  const shown = tab === 'online' ? friends.filter(({ user }) => user.isOnline) : friends
  const items = section(tab === 'online' ? 'status.online' : 'friends.allFriends', 'friend', shown)
  const text = friendsEmptyKey(tab, friends.length, items.length - 1, loadFailed)
  return text ? [...items, { kind: 'empty', key: 'empty', text }] : items
}

/** A username as people write it down, with the sign before it. */
export const typedUsername = (text: string): string => text.trim().replace(/^@/, '')

/** What a list of friends says in place of its rows. */
export function friendsEmptyKey(
  filter: string,
  friendCount: number,
  shownCount: number,
  loadFailed = false,
): TextKey | undefined {
  if (shownCount > 0) return undefined
  if (friendCount === 0) return loadFailed ? 'friends.loadFailed' : 'friends.noFriends'
  return filter === 'online' ? 'friends.noOnline' : 'friends.noMatch'
}
