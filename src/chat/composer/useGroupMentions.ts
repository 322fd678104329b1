import { useMemo } from 'react'
import { minuteCache } from '@/core/minuteCache'
import { api } from '@/core/service/api'
import { groupMentionMembers, type MentionMember } from '@/messaging/messages/mentionRules'
import { type MentionSource, useMentionMembers } from './useMentionMembers'

const cache = minuteCache<string, MentionMember[]>()

const fetchMembers = async (conversationId: number): Promise<MentionMember[]> =>
  groupMentionMembers((await api.chatInfo(conversationId)).members)

/** Everyone in a group may mention everyone; other chats have no mentions. */
export function useGroupMentions(
  conversationId: number,
  isGroup: boolean,
  myId: number | null | undefined,
): MentionSource | null {
  const key = isGroup && myId ? `${myId}:${conversationId}` : null
  const { members, load } = useMentionMembers(key, cache, () => fetchMembers(conversationId))
  return useMemo(
    () => (key ? { members, roles: [], everyone: true, anyRole: false, load } : null),
    [key, members, load],
  )
}
