import type { ServerMember } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import { memberName } from '@/messaging/channels/serverRecords'

/** The owner, then who is online, then all others; each by name. */
export function orderMembers(
  members: readonly ServerMember[],
  ownerId: number | undefined,
  compare: (a: string, b: string) => number,
): ServerMember[] {
  const rank = ({ userId, isOnline }: ServerMember) => (userId === ownerId ? 0 : isOnline ? 1 : 2)
  return members
    .map((member) => ({ member, rank: rank(member), name: memberName(member) }))
    .sort((a, b) => a.rank - b.rank || compare(a.name, b.name))
    .map(({ member }) => member)
}

export function findMembers(members: readonly ServerMember[], typed: string): ServerMember[] {
  const isFound = searchFor(typed)
  return members.filter((member) => isFound(memberName(member), member.username))
}
