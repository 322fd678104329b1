import { later } from '@/core/later'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { useChat } from '@/messaging/chats/chatStore'
import { createTypists } from '@/messaging/typists'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'

export type ChannelTyping = ReturnType<typeof createTyping>

export function createTyping({ get, set }: ChannelsCore) {
  const typists = createTypists({
    myId: () => useChat.getState().user?.id,
    typing: () => get().typing,
    setTyping: (typing) => set({ typing }),
    lapseMs: 5000,
    after: later,
  })

  const setTyping: ChannelActions['setTyping'] = (channelId, isTyping) => {
    emit(isTyping ? 'channel:typing:start' : 'channel:typing:stop', channelId)
  }

  const handlers: SocketHandlers = {
    'channel:typing:start': (event) => typists.start(event.channelId, event),
    'channel:typing:stop': ({ channelId, userId }) => typists.stop(channelId, userId),
  }

  return { actions: { setTyping }, handlers, clearTyping: typists.stop, forget: typists.forget }
}
