import { create } from 'zustand'
import { indexOfMessage } from './messageListRules'
import { noChannels, type ChannelsState } from './channelsState'
import type { Message } from './records'

/** The channels store before its actions are in it: they need it themselves. */
export const channelsData = create<ChannelsState>()(() => noChannels)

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
