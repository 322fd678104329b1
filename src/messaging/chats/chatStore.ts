import { create } from 'zustand'
import { later } from '@/core/later'
import { api } from '@/core/service/api'
import {
  connectSocket,
  disconnectSocket,
  emit,
  endIfSilent,
  getSocket,
  type SocketHandlers,
} from '@/core/service/socket'
import { serviceNow } from '@/core/serviceTime'
import { tellFollowers } from '@/core/session/followSession'
import { attention } from '@/platform/device/foreground'
import { createActions } from './chatActions'
import { createChatCore, ignore, type ChatEnv } from './chatCore'
import { createEvents } from './chatEvents'
import { createHistory } from './chatHistory'
import { createChatList } from './chatList'
import { createReactions } from './chatReactions'
import { createSending } from './chatSending'
import { createSession } from './chatSession'
import { emptyChatState, type ChatStore } from './chatState'
import { outbox } from './outbox'

export function createChatStore(env: ChatEnv) {
  return create<ChatStore>()((set, get) => {
    const core = createChatCore(env, get, set)
    const sending = createSending(core)
    const chats = createChatList(core)
    const events = createEvents(core, sending, chats)
    const history = createHistory(core, sending, chats)
    const reactions = createReactions(core)

    const handlers: SocketHandlers = {
      connect() {
        core.set({ socketConnected: true })
        sending.flushOutbox()
        core.ownChanges.sendAgain()
        history.syncAfterConnect().catch(ignore)
      },
      disconnect: () => core.set({ socketConnected: false }),
      ...events.handlers,
      ...reactions.handlers,
    }

    const session = createSession(core, {
      handlers,
      forgetSession() {
        core.progress.clear()
        chats.forget()
        events.forget()
      },
      resume() {
        chats.forget()
        history.resume()
      },
    })

    env.foreground.listen((active) => {
      if (active) history.readActive()
    })

    return {
      ...emptyChatState,
      status: 'booting',
      ...session,
      fetchConversations: chats.fetchConversations,
      ...history.actions,
      ...sending.actions,
      ...reactions.actions,
      ...createActions(core, chats),
    }
  })
}

/** The signed-in session with its private and group chats. */
export const useChat = createChatStore({
  now: serviceNow,
  random: Math.random,
  after: later,
  foreground: attention,
  outbox,
  api,
  connectSocket,
  disconnectSocket,
  getSocket,
  emit,
  endIfSilent,
})

useChat.subscribe(({ status, user }, before) => {
  if (status !== before.status || user !== before.user)
    tellFollowers((status === 'signedIn' && user?.id) || 0)
})
