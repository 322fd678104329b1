import { create } from 'zustand'
import type { ServerToClientEvents } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { tellFollowers } from '@/core/session/followSession'
import { forThisSession, newSession } from '@/core/session/sessionGuard'
import { emptyChatState, type ChatState } from '@/messaging/chats/chatState'
import { outbox } from '@/messaging/chats/outbox'
import { aUser } from './testRecords'

// A service for tests of the stores beside the chat store: one account, one socket, answers by hand.

type Listener = (...args: unknown[]) => void

const registered: SocketHandlers[] = []

/** In place of '@/core/service/socket'. */
export const socketModule = {
  registerSocketHandlers: (handlers: SocketHandlers) => void registered.push(handlers),
  getSocket: () => socket,
  emit: (event: string, ...payload: unknown[]) => {
    if (socket.connected) socket.emit(event, ...payload)
    return socket.connected
  },
  endIfSilent: () => {
    if (socket.isSilent) disconnect()
    return socket.isSilent
  },
}

export const socket = {
  connected: false,
  /** Nothing comes over it any more. */
  isSilent: false,
  sent: [] as { event: string; payload: unknown; ack?: Listener }[],
  emit(event: string, payload?: unknown, ack?: Listener) {
    socket.sent.push({ event, payload, ack })
  },
  /** The payloads of one event. */
  told: (event: string) => socket.sent.filter((sent) => sent.event === event).map(({ payload }) => payload),
}

function fire(event: string, ...args: unknown[]): void {
  for (const handlers of registered) (handlers as Record<string, Listener | undefined>)[event]?.(...args)
}

export function tell<Event extends keyof ServerToClientEvents>(
  event: Event,
  ...payload: Parameters<ServerToClientEvents[Event]>
): void {
  fire(event, ...payload)
}

export function connect(): void {
  socket.connected = true
  socket.isSilent = false
  fire('connect')
}

export function disconnect(): void {
  socket.connected = false
  fire('disconnect', 'transport close')
}

/** In place of './chatStore'. */
export const useChat = create<ChatState>()(() => ({ ...emptyChatState, status: 'signedOut' }))

export function signIn(userId = 1): void {
  newSession()
  outbox.open(userId)
  useChat.setState({ status: 'signedIn', user: aUser({ id: userId }) })
  tellFollowers(userId)
}

export function signOut({ dropOutbox = true } = {}): void {
  newSession()
  outbox.close(dropOutbox)
  disconnect()
  socket.sent = []
  useChat.setState({ ...emptyChatState, status: 'signedOut' })
  tellFollowers(0)
}

/** A request whose answer the test gives when it likes; like any other it ends with its session. */
export function later<T>() {
  let resolve: (value: T) => void = () => {}
  let reject: (failure: unknown) => void = () => {}
  const answer = new Promise<T>((onValue, onFailure) => {
    resolve = onValue
    reject = onFailure
  })
  return { answer: forThisSession(answer), resolve, reject }
}
