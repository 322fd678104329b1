import { createMessageChanges, type MessageChanges } from '@/messaging/messages/messageChanges'
import { withEntry } from '@/messaging/messages/recordById'
import type { Message } from '@/messaging/messages/records'
import { stateSetter } from '@/messaging/stateSetter'
import type { ChannelsState, ChannelsStore } from './channelsState'
import { createServerChanges, type ServerChanges } from './serverChanges'
import { createUnreadMessages, type UnreadMessages } from './unreadMessages'

/** What the parts of the channels store share beside its state. */
export interface ChannelsCore extends MessageChanges, ServerChanges {
  get: () => ChannelsStore
  set: (patch: Partial<ChannelsState>) => void
  unread: UnreadMessages
  setMessages: (channelId: number, change: (list: Message[]) => Message[]) => void
}

export function createChannelsCore(
  get: () => ChannelsStore,
  setState: (patch: Partial<ChannelsState>) => void,
): ChannelsCore {
  const set = stateSetter<ChannelsState>(get, setState)
  return {
    get,
    set,
    unread: createUnreadMessages(),
    setMessages(channelId, change) {
      const { messages } = get()
      const list = messages[channelId] ?? []
      const next = change(list)
      if (next !== list) set({ messages: withEntry(messages, channelId, next) })
    },
    ...createMessageChanges(get, set),
    ...createServerChanges(get),
  }
}
