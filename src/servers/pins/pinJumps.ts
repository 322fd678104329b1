import { useEffect } from 'react'
import { useLatest } from '@/ui/useLatest'

type Listener = (messageId: number) => void

/** By channel: the message lists on display. */
const listeners = new Map<number, Set<Listener>>()

/** Lets a channel's message list hear which message to show. */
export function usePinJumps(channelId: number, handler: Listener): void {
  const jump = useLatest(handler)
  useEffect(() => {
    const own: Listener = (messageId) => jump(messageId)
    const others = listeners.get(channelId) ?? new Set()
    listeners.set(channelId, others.add(own))
    return () => {
      others.delete(own)
      if (!others.size && listeners.get(channelId) === others) listeners.delete(channelId)
    }
  }, [channelId, jump])
}

export function requestChannelJump(channelId: number, messageId: number): void {
  for (const jump of [...(listeners.get(channelId) ?? [])]) jump(messageId)
}
