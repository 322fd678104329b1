import type { Person } from '@/core/protocol'
import type { TextKey } from '@/i18n/text'

/** The friends to choose from. They are found by the names they gave themselves. */
export function filterFriends(
  friends: readonly Person[],
  typed: string,
  exclude: readonly number[] = [],
): Person[] {
  const query = typed.trim().toLowerCase()
  return friends.filter(
    ({ id, displayName, username }) =>
      !exclude.includes(id) && [displayName, username].some((name) => name.toLowerCase().includes(query)),
  )
}

/** Why there is nobody to choose. */
export function nobodyKey(friends: readonly Person[], exclude: readonly number[], failed: boolean): TextKey {
  if (failed) return 'friends.loadFailed'
  if (friends.length === 0) return 'group.noFriendsYet'
  return filterFriends(friends, '', exclude).length === 0 ? 'group.allFriendsIn' : 'group.noResults'
}
