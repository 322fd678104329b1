import { create } from 'zustand'
import { noChannels, type ChannelsState } from './channelsState'
import { createMessageChanges } from './messageChanges'
import { withEntry } from './recordById'
import type { Message } from './records'

/** The channels store before its actions are in it: they need it themselves. */
export const channelsData = create<ChannelsState>()(() => noChannels)

export const { changeMessage, upToDate } = createMessageChanges(channelsData.getState, channelsData.setState)

export function setMessages(channelId: number, change: (list: Message[]) => Message[]): void {
  const { messages } = channelsData.getState()
  const list = messages[channelId] ?? []
  const next = change(list)
  if (next !== list) channelsData.setState({ messages: withEntry(messages, channelId, next) })
}
