import type { Person } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import type { TextKey } from '@/i18n/text'

/** The friends to choose from. They are found by the names they gave themselves. */
export function filterFriends(
  friends: readonly Person[],
  typed: string,
  exclude: readonly number[] = [],
): Person[] {
  const isFound = searchFor(typed)
  return friends.filter(
    ({ id, displayName, username }) => !exclude.includes(id) && isFound(displayName, username),
  )
}

/** Why there is nobody to choose. */
export function nobodyKey(friends: readonly Person[], exclude: readonly number[], failed: boolean): TextKey {
  if (failed) return 'friends.loadFailed'
  if (friends.length === 0) return 'group.noFriendsYet'
  return filterFriends(friends, '', exclude).length === 0 ? 'group.allFriendsIn' : 'group.noResults'
}
