import { create } from 'zustand'
import type { ServerToClientEvents } from '@/core/protocol'
import { indexOfMessage } from './messageListRules'
import { noChannels, type ChannelsState } from './channelsState'
import type { Message } from './records'

export type EventPayload<Event extends keyof ServerToClientEvents> = Parameters<
  ServerToClientEvents[Event]
>[0]

/** The channels store before its actions are in it: they need it themselves. */
export const channelsData = create<ChannelsState>()(() => noChannels)

/** The map without these ids; the same map when it holds none of them. */
export function without<T>(map: Record<number, T>, ids: Iterable<number>): Record<number, T> {
  const gone = [...ids].filter((id) => id in map)
  if (!gone.length) return map
  const rest = { ...map }
  for (const id of gone) delete rest[id]
  return rest
}

export function setMessages(channelId: number, change: (list: Message[]) => Message[]): void {
  const { messages } = channelsData.getState()
  const list = messages[channelId] ?? []
  const next = change(list)
  if (next !== list) channelsData.setState({ messages: { ...messages, [channelId]: next } })
}

/** Changes one message of the service; null takes it out of the list. */
export function changeMessage(
  channelId: number,
  messageId: number,
  change: (message: Message) => Message | null,
): void {
  setMessages(channelId, (list) => {
    const place = indexOfMessage(list, messageId)
    const message = list[place]
    const next = message && change(message)
    if (!message || next === message) return list
    return [...list.slice(0, place), ...(next ? [next] : []), ...list.slice(place + 1)]
  })
}
