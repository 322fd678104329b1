import { io, type Socket } from 'socket.io-client'
import { getDeviceId } from '@/core/device/deviceId'
import type { ClientToServerEvents, ServerToClientEvents, SocketAuth } from '@/core/protocol'
import { getAuthToken } from '@/core/session/accountTokens'
import { handshakeRefusal } from '@/core/session/signOutRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { onNetworkBack } from '@/platform/device/network'
import { askAgain } from './http'
import { retryDelayMs } from './retryDelay'
import { SERVER_URL } from './serviceAddress'
import { isValidEvent } from './serviceEventRules'

export type AppSocket = Socket<ServerToClientEvents, ClientToServerEvents>

interface ConnectionEvents {
  connect: () => void
  disconnect: (reason: string) => void
  connect_error: (error: Error) => void
}

export type SocketHandlers = Partial<ServerToClientEvents & ConnectionEvents>

const registered: SocketHandlers[] = []

let socket: AppSocket | null = null
let tokenOfHandshake: string | null = null
let away = false
/** What the service was last told of `away`. */
let told: boolean | null = null
/** When something last came over the connection. */
let heardAt = 0
let refusals = 0
let retryTimer: ReturnType<typeof setTimeout> | null = null

function attach(target: AppSocket, handlers: SocketHandlers): void {
  for (const [event, handler] of Object.entries(handlers)) {
    const listener = handler as (...args: unknown[]) => void
    target.on(event as keyof SocketHandlers, (...args: unknown[]) => {
      if (isValidEvent(event, args[0])) listener(...args)
    })
  }
}

function stopRetry(): void {
  if (retryTimer) clearTimeout(retryTimer)
  retryTimer = null
}

function tellAway(): void {
  if (!socket?.connected || told === away) return
  told = away
  socket.emit('push:away', { away })
}

/** The client gives up after a refusal; after a network failure it tries again by itself. */
function retryAfterRefusal(refused: AppSocket, error: Error): void {
  if (refused !== socket || refused.active || handshakeRefusal(error.message).kind !== 'other') return
  stopRetry()
  refusals = Math.min(refusals + 1, 6)
  retryTimer = setTimeout(() => {
    retryTimer = null
    if (refused === socket && !refused.connected && !refused.active) refused.connect()
  }, retryDelayMs(refusals))
}

function handshake(): SocketAuth {
  told = away
  tokenOfHandshake = getAuthToken()
  return { token: tokenOfHandshake ?? '', deviceId: getDeviceId(), away }
}

/** Opens the one connection of the app, for the account in front. `handlers` belong to it alone. */
export function connectSocket(handlers: SocketHandlers): AppSocket {
  disconnectSocket()
  const opened: AppSocket = io(SERVER_URL, {
    transports: ['websocket'],
    forceNew: true,
    reconnectionDelay: 500,
    reconnectionDelayMax: 3000,
    timeout: 10_000,
    auth: (answer) => answer(handshake()),
  })
  socket = opened
  let wasLineLost = false
  const hear = () => {
    heardAt = monotonicNow()
  }
  opened.on('connect', () => {
    hear()
    opened.io.engine.on('heartbeat', hear)
    refusals = 0
    stopRetry()
    tellAway()
    if (wasLineLost) askAgain()
    wasLineLost = false
  })
  opened.on('disconnect', () => {
    wasLineLost = true
    if (opened === socket) told = null
  })
  opened.on('connect_error', (error) => {
    wasLineLost = true
    retryAfterRefusal(opened, error)
  })
  attach(opened, handlers)
  for (const map of registered) attach(opened, map)
  return opened
}

/** For the life of the app: on the current connection and every later one. */
export function registerSocketHandlers(handlers: SocketHandlers): void {
  registered.push(handlers)
  if (socket) attach(socket, handlers)
}

/** Sends at once or not at all; false when there is no connection. */
export function emit<Event extends keyof ClientToServerEvents>(
  event: Event,
  ...payload: Parameters<ClientToServerEvents[Event]>
): boolean {
  if (!socket?.connected) return false
  socket.emit(event, ...payload)
  return true
}

export const getSocket = (): AppSocket | null => socket

/** Connects again where the client has given up; false when there is no connection to take up. */
export function reconnectSocket(): boolean {
  if (!socket) return false
  if (!socket.connected && !socket.active) {
    stopRetry()
    socket.connect()
  }
  return true
}

/**
 * For whoever waits in vain for an answer. Over a dead line nothing else comes either, and by itself it would be
 * kept for 45 seconds: it ends, and the next one begins. true when it was one.
 */
export function endIfSilent(forMs: number): boolean {
  if (!socket?.connected || monotonicNow() - heardAt < forMs) return false
  socket.io.engine.close()
  return true
}

/** The token of the last attempt to connect: the one that a refusal is about. */
export const handshakeToken = (): string | null => (socket ? tokenOfHandshake : null)

/** The client tries again by itself, but seconds later. */
function tryAtOnce(): void {
  if (socket?.active && !socket.connected) socket.disconnect().connect()
}
onNetworkBack(tryAtOnce)

export function setSocketAway(isAway: boolean): void {
  const isBack = away && !isAway
  away = isAway
  tellAway()
  if (isBack) tryAtOnce()
}

/** No handler hears of it, nor of anything that this connection still brings. */
export function disconnectSocket(): void {
  stopRetry()
  refusals = 0
  told = null
  const dropped = socket
  socket = null
  dropped?.off()
  dropped?.disconnect()
}
