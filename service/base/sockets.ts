import type { Server as SocketServer, Socket } from 'socket.io'
import type { ClientToServerEvents } from '@/core/protocol'
import { tellPresence } from '../accounts/accounts'
import { gateOf } from '../accounts/gates'
import type { Session } from '../accounts/sessions'
import { loseCallSocket, ringOnArrival } from '../calls/chatCalls'
import type { PageToService } from '../pages/pageProtocol'
import { loseWalker } from '../pages/worldEvents'
import { loseVoiceSocket } from '../servers/voiceRooms'
import { Fields } from './fields'
import { sessionPlace, userPlace } from './live'
import { Refusal } from './refusal'
import { accountBehind } from './routes'
import { sentence } from './sentences'
import type { Service } from './service'
import type { Account } from './world'

/** What a handler needs of the socket: its id, and the channels it hears. */
export type SocketHandle = Pick<Socket, 'id' | 'data'> & {
  join: (place: string) => void
  leave: (place: string) => void
}

/** An event of a device: who sent it, and what it carried. */
export interface Incoming {
  me: Account
  /** The payload's fields; empty when it was no record. */
  body: Fields
  /** The payload as it came: some events carry a bare id. */
  payload: unknown
  /** What came behind the payload: the bytes of frames. */
  more: unknown[]
  socket: SocketHandle
}

/** An acknowledgement of several values. */
export class Answers {
  readonly values: unknown[]
  constructor(...values: unknown[]) {
    this.values = values
  }
}

/** Handlers by event. What they return is the acknowledgement, when one is asked for. */
export type Events = Partial<Record<keyof ClientToServerEvents, (incoming: Incoming) => unknown>>

/** Many of them come each second from everyone who speaks or shows something. */
const FRAMES = new Set(['call:audio', 'channel:call:audio', 'call:video-frame', 'channel:call:video-frame'])
/** The same for what the service's own web pages send. */
export type PageEvents = Partial<Record<keyof PageToService | 'world:can', (incoming: Incoming) => unknown>>

/** Refuses the next handshakes with a message, for tests. */
export interface Doorman {
  refuseNext: { times: number; message: string } | null
}

export function listenToSockets(
  io: SocketServer,
  service: Service,
  events: Events & PageEvents,
  doorman: Doorman,
): void {
  io.use((socket, next) => {
    const refusal = handshakeRefusal(service, socket, doorman)
    next(refusal === null ? undefined : new Error(refusal))
  })

  io.on('connection', (socket) => {
    const session = socket.data.session as Session
    const userId = session.userId
    const wasConnected = service.live.isConnected(userId)
    void socket.join([userPlace(userId), sessionPlace(session.id)])
    socket.emit('voice:config', { transport: 'relay', vadGate: true })
    ringOnArrival(service, userId, socket.id)
    socket.onAny((event: string, ...args: unknown[]) => receive(service, events, socket, event, args))
    socket.on('disconnect', () => {
      leave(service, userId)
      loseVoiceSocket(service, socket.id)
      loseCallSocket(service, socket.id)
      loseWalker(service, socket.id)
    })
    if (!wasConnected) arrive(service, userId)
  })
}

function handshakeRefusal(service: Service, socket: Socket, doorman: Doorman): string | null {
  const auth = new Fields(socket.handshake.auth)
  const token = auth.raw('token')
  const refused = doorman.refuseNext
  if (refused && refused.times > 0) {
    refused.times -= 1
    service.log.add('handshake', 'refused', null, socket.handshake.auth)
    return refused.message
  }
  try {
    const { me, session } = accountBehind(service, typeof token === 'string' && token ? token : null)
    service.log.add('handshake', 'accepted', me.user.id, socket.handshake.auth)
    socket.data.session = session
    return gateOf(service, me)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return error.body.error === sentence('session.banned') ? sentence('error.noAccess') : error.body.error
  }
}

function receive(
  service: Service,
  events: Events & PageEvents,
  socket: Socket,
  event: string,
  args: unknown[],
): void {
  const userId = (socket.data.session as Session).userId
  const me = service.world.accounts.get(userId)
  const handler = Object.hasOwn(events, event) ? events[event as keyof (Events & PageEvents)] : undefined
  const last = args.at(-1)
  const ack = typeof last === 'function' ? (last as (...answer: unknown[]) => void) : null
  const [payload, ...more] = ack ? args.slice(0, -1) : args
  if (!FRAMES.has(event)) service.log.add('event', event, userId, payload)
  if (!handler || !me) return
  const prepared = service.faults.answerFor(event)
  const answer = prepared
    ? prepared.body
    : answerOf(() => handler({ me, body: new Fields(payload), payload, more, socket }))
  const values = answer instanceof Answers ? answer.values : [answer]
  if (ack) service.faults.pass(event, () => ack(...values))
}

/** An event without a right, or one that makes no sense, changes nothing. */
export function answerOf(handler: () => unknown): unknown {
  try {
    return handler()
  } catch (error) {
    if (error instanceof Refusal)
      return { ok: false, error: error.body.code ?? 'invalid', message: error.body.error }
    console.error(error)
    return { ok: false, error: 'server', message: sentence('auth.err.server') }
  }
}

function arrive(service: Service, userId: number): void {
  const account = service.world.accounts.get(userId)
  if (account) tellPresence(service, account)
}

function leave(service: Service, userId: number): void {
  const account = service.world.accounts.get(userId)
  if (!account || service.live.isConnected(userId)) return
  account.lastSeen = service.clock.time()
  tellPresence(service, account)
}
