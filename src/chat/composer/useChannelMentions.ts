import { useMemo } from 'react'
import { minuteCache } from '@/core/minuteCache'
import type { ServerRole } from '@/core/protocol'
import { api } from '@/core/service/api'
import { type MentionMember, mentionRolesOf, serverMentionMembers } from '@/messaging/messages/mentionRules'
import { type MentionSource, useMentionMembers } from './useMentionMembers'

const cache = minuteCache<string, MentionMember[]>()
const NO_ROLES: readonly ServerRole[] = []

const fetchMembers = async (serverId: number): Promise<MentionMember[]> =>
  serverMentionMembers(await api.serverMembers(serverId))

/** `everyone`: the user may mention all people of the channel, and so every role. */
export function useChannelMentions(
  serverId: number | null | undefined,
  roles: readonly ServerRole[] = NO_ROLES,
  everyone: boolean,
  myId: number | null | undefined,
): MentionSource {
  const key = serverId && myId ? `${myId}:${serverId}` : null
  const { members, load } = useMentionMembers(key, cache, async () =>
    serverId ? fetchMembers(serverId) : [],
  )
  const offered = useMemo(() => mentionRolesOf(roles), [roles])
  return useMemo(
    () => ({ members, roles: offered, everyone, anyRole: everyone, load }),
    [members, offered, everyone, load],
  )
}
