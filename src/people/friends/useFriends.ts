import { useCallback, useRef } from 'react'
import type { Friendship } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { apiErrorText, serverWordsText } from '@/core/service/serverErrorText'
import { SessionOver } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { toast } from '@/ui/toast/toast'
import { useRemembered } from '@/ui/useRemembered'
import { type FriendLists, typedUsername } from './friendListRules'

const friendLists = remembered(async (): Promise<FriendLists> => {
  const lists = [api.friends('accepted'), api.incomingFriendRequests(), api.friends('pending')] as const
  const [friends, incoming, outgoing] = await Promise.all(lists)
  return { friends, incoming, outgoing }
})

const NOBODY: FriendLists = { friends: [], incoming: [], outgoing: [] }

/** The user's friends and requests, as long as a screen shows them. */
export function useFriends() {
  const { answer, state, load, change } = useRemembered(friendLists, undefined, () =>
    toast(t('friends.loadFailed')),
  )
  const answering = useRef(0)

  const respond = useCallback(
    async ({ id }: Friendship, accepts: boolean) => {
      answering.current += 1
      change((lists) => ({ ...lists, incoming: lists.incoming.filter((request) => request.id !== id) }))
      try {
        await (accepts ? api.acceptFriend(id) : api.rejectFriend(id))
        haptic(accepts ? 'success' : 'warning')
      } catch (failure) {
        if (failure instanceof SessionOver) return
        haptic('error')
        toast(apiErrorText(failure, t('friends.actionFailed')))
      } finally {
        answering.current -= 1
      }
      if (answering.current === 0) void load()
    },
    [load, change],
  )

  /** true once the service has taken it. */
  const ask = useCallback(
    async (typed: string): Promise<boolean> => {
      const username = typedUsername(typed)
      if (!username) return false
      try {
        const { message } = await api.sendFriendRequest(username)
        haptic('success')
        toast(serverWordsText(message, t('friends.requestSent')), '🙋')
        void load()
        return true
      } catch (failure) {
        if (failure instanceof SessionOver) return false
        haptic('error')
        toast(apiErrorText(failure, t('friends.requestFailed')))
        return false
      }
    },
    [load],
  )
  return {
    ...(answer ?? NOBODY),
    loading: state === 'loading',
    loadFailed: state === 'failed',
    load,
    respond,
    ask,
  }
}
