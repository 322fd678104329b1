import { emit } from '@/core/socket'
import type { EventPayload } from '@/messaging/eventPayload'
import { without } from '@/messaging/messages/keepSame'
import { channelsData } from './channelsData'

const LAPSE_MS = 5000

const { getState: get, setState: set } = channelsData

const lapses = new Map<string, ReturnType<typeof setTimeout>>()

const keyOf = (channelId: number, userId: number) => `${channelId}:${userId}`

export function setTyping(channelId: number, isTyping: boolean): void {
  emit(isTyping ? 'channel:typing:start' : 'channel:typing:stop', channelId)
}

export function onTypingStart(event: EventPayload<'channel:typing:start'>): void {
  const { channelId, userId } = event
  const key = keyOf(channelId, userId)
  clearTimeout(lapses.get(key))
  lapses.set(
    key,
    setTimeout(() => onTypingStop({ channelId, userId }), LAPSE_MS),
  )
  const name = event.displayName || event.username || ''
  const { typing } = get()
  if (typing[channelId]?.[userId] === name) return
  set({ typing: { ...typing, [channelId]: { ...typing[channelId], [userId]: name } } })
}

export function onTypingStop({ channelId, userId }: { channelId: number; userId: number }): void {
  const key = keyOf(channelId, userId)
  clearTimeout(lapses.get(key))
  lapses.delete(key)
  const { typing } = get()
  const names = typing[channelId] ?? {}
  const rest = without(names, [userId])
  if (rest !== names) set({ typing: { ...typing, [channelId]: rest } })
}

export function resetTyping(): void {
  for (const lapse of lapses.values()) clearTimeout(lapse)
  lapses.clear()
}
