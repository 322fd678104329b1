import { useEffect } from 'react'
import { eventHub } from '@/platform/eventHub'
import { useLatest } from '@/ui/useLatest'

/** By channel: the message to show. */
const { tell, on } = eventHub<Record<number, number>>()

/** Lets a channel's message list hear which message to show. */
export function usePinJumps(channelId: number, handler: (messageId: number) => void): void {
  const jump = useLatest(handler)
  useEffect(() => on(channelId, jump).remove, [channelId, jump])
}

export const requestChannelJump = (channelId: number, messageId: number): void => tell(channelId, messageId)
