import { create } from 'zustand'
import { emit, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { attention } from '@/platform/device/foreground'
import { createHistory } from './channelHistory'
import { createMessages } from './channelMessages'
import { createReading } from './channelReading'
import { createChannelsCore } from './channelsCore'
import { createSending } from './channelSending'
import { createServers } from './channelServers'
import { noChannels, type ChannelsStore } from './channelsState'
import { createTyping } from './channelTyping'
import { createVoices } from './channelVoices'
import { createServerActions } from './serverActions'
import { createServerList } from './serverList'

/** The user's servers, with the channels and messages of those that were opened. */
export const useChannels = create<ChannelsStore>()((setState, get, { subscribe }) => {
  const core = createChannelsCore(get, setState)
  const list = createServerList(core)
  const reading = createReading(core, list)
  const history = createHistory(core, reading)
  const servers = createServers(core, list, reading, history)
  const serverActions = createServerActions(core, list)
  const sending = createSending(core, reading, history)
  const typing = createTyping(core)
  const messages = createMessages(core, reading, history, typing)
  const voices = createVoices(core)
  let hasConnected = false

  function loadOpened(): void {
    const opened = reading.openTextChannel()
    if (opened) void history.loadLatest(opened, true)
  }

  subscribe(sending.dropSettled)

  registerSocketHandlers({
    connect() {
      const isFirst = !hasConnected
      hasConnected = true
      const { activeChannelId } = get()
      if (activeChannelId) emit('channel:join', activeChannelId)
      reading.reconnected()
      loadOpened()
      sending.resendPending()
      servers.catchUp(isFirst)
    },
    disconnect() {
      const opened = reading.openTextChannel()
      if (opened) history.loseTouch(opened)
    },
    ...servers.handlers,
    ...serverActions.handlers,
    ...reading.handlers,
    ...sending.handlers,
    ...typing.handlers,
    ...messages.handlers,
    ...voices.handlers,
  })

  attention.listen((isActive) => {
    const opened = reading.openTextChannel()
    if (isActive && opened) reading.actions.readChannel(opened)
  })

  followSession({
    /** Signing in again drops what was on the way. */
    begin() {
      const { loadingServers } = get()
      core.set({ loadingServers: false, loadingOlder: {} })
      sending.restoreUnsent()
      loadOpened()
      if (loadingServers) void get().loadServers()
    },
    end() {
      hasConnected = false
      for (const part of [list, servers, history, reading, sending, typing]) part.forget()
      core.set(noChannels)
    },
  })

  return {
    ...noChannels,
    ...servers.actions,
    ...serverActions.actions,
    ...reading.actions,
    ...history.actions,
    ...sending.actions,
    ...typing.actions,
    ...messages.actions,
  }
})

/** The servers tab is there for everybody who is signed in. */
export const canSeeChannels = (user: unknown): boolean => Boolean(user)
