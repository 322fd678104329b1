import { create } from 'zustand'
import { createMessageChanges } from '@/messaging/messages/messageChanges'
import { withEntry } from '@/messaging/messages/recordById'
import type { Message } from '@/messaging/messages/records'
import { noChannels, type ChannelsState } from './channelsState'

/** The channels store before its actions are in it: they need it themselves. */
export const channelsData = create<ChannelsState>()(() => noChannels)

export const { changeMessage, upToDate } = createMessageChanges(channelsData.getState, channelsData.setState)

export function setMessages(channelId: number, change: (list: Message[]) => Message[]): void {
  const { messages } = channelsData.getState()
  const list = messages[channelId] ?? []
  const next = change(list)
  if (next !== list) channelsData.setState({ messages: withEntry(messages, channelId, next) })
}
