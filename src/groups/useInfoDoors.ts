import { router } from 'expo-router'
import { useCallback } from 'react'
import { openCallScreen } from '@/call-ui/ring/answer'
import { useCall } from '@/calls/callStore'
import type { ChatInfo } from '@/core/protocol'
import { leaveScreen } from '@/ui/leaveScreen'
import { useInFront } from '@/ui/useInFront'

interface InfoDoors {
  openChat: () => void
  call: () => void
}

/** The ways from a chat's details into the chat. `replaces`: the chat is not below this screen. */
export function useInfoDoors(id: number, type: ChatInfo['type'], name: string, replaces = false): InfoDoors {
  const isInFront = useInFront()
  const openChat = useCallback(() => {
    if (replaces) router.replace({ pathname: '/chat/[id]', params: { id: String(id), name } })
    else leaveScreen()
  }, [id, name, replaces])
  const call = useCallback(async () => {
    const kind = type === 'group' ? 'group' : 'private'
    if ((await useCall.getState().startCall({ id, type: kind, name }, 'audio')) && isInFront())
      openCallScreen()
  }, [id, type, name, isInFront])
  return { openChat, call: () => void call() }
}
