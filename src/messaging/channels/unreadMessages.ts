import { monotonicNow } from '@/platform/device/monotonic'
import type { Counts } from './heldServerRules'

/** Of each channel: counts end at 100, and a message that mentions the user is here twice. */
const MOST_KEPT = 200

interface Heard extends Counts {
  serverId: number
  channelId: number
  messageId: number
}

type Kept = Heard & { at: number }

export type UnreadMessages = ReturnType<typeof createUnreadMessages>

/** What others wrote since the app runs and the user has not read: marks and answers may know less. */
export function createUnreadMessages() {
  const byChannel = new Map<number, Kept[]>()
  const ofChannel = (channelId: number) => byChannel.get(channelId) ?? []
  const ofServer = (id: number) => [...byChannel.values()].flat().filter(({ serverId }) => serverId === id)

  return {
    add(message: Heard): void {
      const before = ofChannel(message.channelId).slice(1 - MOST_KEPT)
      byChannel.set(message.channelId, [...before, { ...message, at: monotonicNow() }])
    },

    /** `since`: by the monotonic clock. */
    countInChannel: (channelId: number, since = 0): Counts => countSince(ofChannel(channelId), since),
    countInServer: (serverId: number, since = 0): Counts => countSince(ofServer(serverId), since),

    forget(isRead: (message: Kept) => boolean): void {
      for (const [channelId, messages] of byChannel) {
        const left = messages.filter((message) => !isRead(message))
        if (left.length) byChannel.set(channelId, left)
        else byChannel.delete(channelId)
      }
    },
  }
}

function countSince(messages: readonly Kept[], since: number): Counts {
  const counts = { unreadCount: 0, mentionCount: 0 }
  for (const { at, unreadCount, mentionCount } of messages) {
    if (at < since) continue
    counts.unreadCount += unreadCount
    counts.mentionCount += mentionCount
  }
  return counts
}
