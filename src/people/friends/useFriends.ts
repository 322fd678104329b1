import { useCallback, useEffect, useRef, useState } from 'react'
import type { Friendship } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { apiErrorText, serverWordsText } from '@/core/service/serverErrorText'
import { SessionOver } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { toast } from '@/ui/toast/toast'
import { useNewest } from '@/ui/useNewest'
import { type FriendLists, typedUsername } from './friendListRules'

interface FriendsState extends FriendLists {
  /** Nothing has come yet. */
  loading: boolean
  loadFailed: boolean
}

const friendLists = remembered(async (): Promise<FriendLists> => {
  const lists = [api.friends('accepted'), api.incomingFriendRequests(), api.friends('pending')] as const
  const [friends, incoming, outgoing] = await Promise.all(lists)
  return { friends, incoming, outgoing }
})

function begin(): FriendsState {
  const lists = friendLists.last()
  const none = { friends: [], incoming: [], outgoing: [] }
  return { ...(lists ?? none), loading: lists === null, loadFailed: false }
}

/** The user's friends and requests, as long as a screen shows them. */
export function useFriends() {
  const [state, setState] = useState(begin)
  const askAnew = useNewest()
  const answering = useRef(0)

  const load = useCallback(async () => {
    const isWanted = askAnew()
    const lists = await friendLists.ask().catch(() => null)
    if (!isWanted()) return
    if (!lists) {
      toast(t('friends.loadFailed'))
      setState((old) => ({ ...old, loading: false, loadFailed: true }))
      return
    }
    setState({ ...lists, loading: false, loadFailed: false })
  }, [askAnew])

  useEffect(() => {
    // The screen itself comes first.
    const timer = setTimeout(load, 0)
    return () => clearTimeout(timer)
  }, [load])

  const respond = useCallback(
    async ({ id }: Friendship, accepts: boolean) => {
      // Lists that are on their way would bring the request back.
      askAnew()
      answering.current += 1
      setState((old) => ({ ...old, incoming: old.incoming.filter((request) => request.id !== id) }))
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
    [load, askAnew],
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
  return { ...state, load, respond, ask }
}
