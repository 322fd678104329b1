import type { StoreApi, UseBoundStore } from 'zustand'
import { followSession } from '@/core/followSession'
import { emit, registerSocketHandlers } from '@/core/socket'
import { foreground } from '@/platform/foreground'
import { loadLatest, loadOlder, loseTouch, resetHistory } from './channelHistory'
import {
  closeChannel,
  onActivity,
  onDeleted,
  onEdited,
  onMessage,
  onReaction,
  onSent,
  openChannel,
  toggleReaction,
} from './channelMessages'
import { onChannelRead, onMention, openTextChannel, readChannel, resetReading } from './channelReading'
import { channelsData } from './channelsData'
import { discard, resendPending, resetSending, retry, send } from './channelSending'
import {
  catchUpServers,
  createChannel,
  createServer,
  discover,
  joinPublic,
  joinServer,
  leaveServer,
  loadServer,
  loadServers,
  markServerRead,
  muteServer,
  onMuteChanged,
  onServerChanged,
  onServerRead,
  onServerRemoved,
  resetServers,
  watchServer,
} from './channelServers'
import { noChannels, type ChannelActions, type ChannelsStore, type ServerActions } from './channelsState'
import { onTypingStart, onTypingStop, resetTyping, setTyping } from './channelTyping'
import { onServerVoices, onVoiceState } from './channelVoices'
import { cancelSummaries } from './serverSummaries'

const actions: ServerActions & ChannelActions = {
  loadServers,
  loadServer,
  watchServer,
  createServer,
  joinServer,
  joinPublic,
  leaveServer,
  createChannel,
  discover,
  muteServer,
  markServerRead,
  openChannel,
  closeChannel,
  loadOlder,
  readChannel,
  send,
  retry,
  discard,
  toggleReaction,
  setTyping,
}
channelsData.setState({ ...noChannels, ...actions })

export const useChannels = channelsData as unknown as UseBoundStore<StoreApi<ChannelsStore>>

/** The servers tab is there for everybody who is signed in. */
export const canSeeChannels = (user: unknown): boolean => Boolean(user)

let hasConnected = false

function catchUp(): void {
  const isFirst = !hasConnected
  hasConnected = true
  const { activeChannelId } = channelsData.getState()
  if (activeChannelId) emit('channel:join', activeChannelId)
  const opened = openTextChannel()
  if (opened) void loadLatest(opened)
  resendPending()
  catchUpServers(isFirst)
}

/** Signing in again drops what was on the way. */
function begin(): void {
  const { loadingServers } = channelsData.getState()
  channelsData.setState({ loadingServers: false, loadingOlder: {} })
  const opened = openTextChannel()
  if (opened) void loadLatest(opened)
  if (loadingServers) void loadServers()
}

function end(): void {
  hasConnected = false
  cancelSummaries()
  resetServers()
  resetHistory()
  resetReading()
  resetSending()
  resetTyping()
  channelsData.setState(noChannels)
}

registerSocketHandlers({
  connect: catchUp,
  disconnect() {
    const opened = openTextChannel()
    if (opened) loseTouch(opened)
  },
  'server:removed': onServerRemoved,
  'server:changed': onServerChanged,
  'server:read': onServerRead,
  'mute:changed': onMuteChanged,
  'channel:voice:state': onVoiceState,
  'channel:call:participants': onVoiceState,
  'channel:voice:serverState': onServerVoices,
  'channel:message:new': onMessage,
  'channel:message:sent': onSent,
  'channel:message:edited': onEdited,
  'channel:message:deleted': onDeleted,
  'channel:reaction': onReaction,
  'channel:activity': onActivity,
  'mention:new': onMention,
  'channel:read': onChannelRead,
  'channel:typing:start': onTypingStart,
  'channel:typing:stop': onTypingStop,
})

foreground.listen((isActive) => {
  const opened = openTextChannel()
  if (isActive && opened) readChannel(opened)
})

followSession({ begin, end })
