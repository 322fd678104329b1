import { without } from '@/core/keepSame'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { textOf } from '@/core/unknownValues'
import type { EventPayload } from '@/messaging/eventPayload'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'

const LAPSE_MS = 5000

export type ChannelTyping = ReturnType<typeof createTyping>

export function createTyping({ get, set }: ChannelsCore) {
  const lapses = new Map<string, ReturnType<typeof setTimeout>>()

  const keyOf = (channelId: number, userId: number) => `${channelId}:${userId}`

  function typingStart(event: EventPayload<'channel:typing:start'>): void {
    const { channelId, userId } = event
    const key = keyOf(channelId, userId)
    clearTimeout(lapses.get(key))
    lapses.set(
      key,
      setTimeout(() => clearTyping(channelId, userId), LAPSE_MS),
    )
    const name = textOf(event.displayName) || textOf(event.username)
    const { typing } = get()
    if (typing[channelId]?.[userId] === name) return
    set({ typing: { ...typing, [channelId]: { ...typing[channelId], [userId]: name } } })
  }

  function clearTyping(channelId: number, userId: number): void {
    const key = keyOf(channelId, userId)
    clearTimeout(lapses.get(key))
    lapses.delete(key)
    const { typing } = get()
    const names = typing[channelId] ?? {}
    const rest = without(names, [userId])
    if (rest !== names) set({ typing: { ...typing, [channelId]: rest } })
  }

  const setTyping: ChannelActions['setTyping'] = (channelId, isTyping) => {
    emit(isTyping ? 'channel:typing:start' : 'channel:typing:stop', channelId)
  }

  const handlers: SocketHandlers = {
    'channel:typing:start': typingStart,
    'channel:typing:stop': ({ channelId, userId }) => clearTyping(channelId, userId),
  }

  return {
    actions: { setTyping },
    handlers,
    clearTyping,
    forget(): void {
      for (const lapse of lapses.values()) clearTimeout(lapse)
      lapses.clear()
    },
  }
}
