import { create } from 'zustand'
import { registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { useChannels } from './channelsStore'

/** By channel: rises with every change of its pins, so that a list of them is loaded again. */
export const usePinRev = create<{ rev: Record<number, number> }>()(() => ({ rev: {} }))

export function applyPin(channelId: number, messageId: number, pinned: boolean): void {
  if (!channelId || !messageId) return
  usePinRev.setState(({ rev }) => ({ rev: { ...rev, [channelId]: (rev[channelId] ?? 0) + 1 } }))
  useChannels.getState().markPinned(channelId, messageId, pinned)
}

registerSocketHandlers({
  'channel:pin': ({ channelId, messageId, pinned }) => applyPin(channelId, messageId, Boolean(pinned)),
})
followSession({ end: () => usePinRev.setState({ rev: {} }) })
