import { Router } from 'express'
import type { Server as SocketServer, Socket } from 'socket.io'
import type { ClientToServerEvents, Session as SessionAnswer, User } from '@/core/protocol'
import { answerAbroad } from './accounts/abroad'
import { endOtherSessions } from './accounts/accountRoutes'
import { accountByUsername, tellPresence } from './accounts/accounts'
import { gateOf } from './accounts/gates'
import { deviceOf } from './accounts/sessions'
import { sessionAnswer } from './accounts/signIn'
import type { Fault } from './base/faults'
import { Fields } from './base/fields'
import { userPlace } from './base/live'
import type { LogEntry } from './base/log'
import { defaultOptions, type Options } from './base/options'
import { Refusal } from './base/refusal'
import { totpCode } from './base/secrets'
import type { Service } from './base/service'
import { answerOf, type Doorman, type Events, type SocketHandle } from './base/sockets'
import { emptyWorld, type Account } from './base/world'
import { expireRing } from './calls/chatCalls'
import { holdCallsOn } from './livekit/callNodes'
import { tellMembers } from './servers/communities'
import { addRole } from './servers/newCommunity'

interface Parts {
  io: SocketServer
  service: Service
  events: Events
  doorman: Doorman
  seed: (service: Service) => void
}

interface ByUser {
  user: string
}

/** Levers for tests. Each takes one record, so that it can also be pulled over HTTP. */
export type Control = ReturnType<typeof createControl>

export function createControl({ io, service, events, doorman, seed }: Parts) {
  const named = (username: string): Account => {
    const account = accountByUsername(service.world, username)
    if (!account) throw new Error(`No account "${username}"`)
    return account
  }
  const socketsOf = (username: string): Socket[] => {
    const place = userPlace(named(username).user.id)
    return [...io.of('/').sockets.values()].filter((socket) => socket.rooms.has(place))
  }

  return {
    /** Back to the seed: every session, fault and change is gone. */
    reset: (): void => {
      service.world = emptyWorld()
      service.options = defaultOptions()
      doorman.refuseNext = null
      service.liveKit.close()
      for (const part of [service.sessions, service.codes, service.tickets, service.tries, service.log])
        part.clear()
      service.faults.lift()
      service.clock.reset()
      io.disconnectSockets(true)
      seed(service)
    },

    /** A session without an app, for a test that talks REST or fills an app's storage. */
    signIn: ({ user }: ByUser): SessionAnswer => {
      const account = named(user)
      const session = service.sessions.start(account, deviceOf(), '127.0.0.1')
      return sessionAnswer(service, account, session)
    },

    refuseHandshakes: (refusal: { times: number; message: string }): void => {
      doorman.refuseNext = { ...refusal }
    },

    /** Closes the connections in the polite way. */
    closeSockets: ({ user }: ByUser): void => {
      for (const socket of socketsOf(user)) socket.disconnect(true)
    },

    /** Cuts them like a lost network. */
    cutSockets: ({ user }: ByUser): void => {
      for (const socket of socketsOf(user)) socket.conn.request.socket.destroy()
    },

    /** Leaves them open, but nothing comes or goes any more. */
    freezeSockets: ({ user }: ByUser): void => {
      for (const socket of socketsOf(user)) {
        socket.conn.request.socket.pause()
        socket.conn.request.socket.cork()
      }
    },

    endSessions: ({ user }: ByUser): void => endOtherSessions(service, named(user), null),

    ban: ({ user }: ByUser): void => {
      const account = named(user)
      account.state = 'banned'
      service.live.tell([account.user.id], 'account:banned')
      service.live.closeUser(account.user.id)
    },

    /** Changes fields of a user's record, the gates among them. */
    setUser: ({ user, fields }: ByUser & { fields: Partial<User> }): void => {
      const account = named(user)
      Object.assign(account.user, fields)
      if (gateOf(service, account) !== null) service.live.closeUser(account.user.id)
      else tellPresence(service, account)
    },

    answerAbroad: ({ user, approved, text }: ByUser & { approved: boolean; text?: string }): void =>
      answerAbroad(service, named(user), approved, text),

    addFault: (fault: Fault): void => service.faults.add(fault),
    liftFaults: ({ on }: { on?: string } = {}): void => service.faults.lift(on),
    releaseHeld: ({ on }: { on?: string } = {}): void => service.faults.release(on),

    /** The last code sent to a number ("+989…") or a user. */
    lastCode: ({ phone, user }: { phone?: string; user?: string }): string | null =>
      service.codes.last(phone ?? named(user ?? '').user.id),

    authenticatorCode: ({ user }: ByUser): string | null => {
      const { twoFactor, twoFactorSetup } = named(user)
      const secret = twoFactor?.secret ?? twoFactorSetup?.secret
      return secret === undefined ? null : totpCode(secret, service.clock.now())
    },

    moveClock: ({ ms }: { ms: number }): void => service.clock.advance(ms),

    setOptions: (options: Partial<Options>): void => {
      service.options = { ...service.options, ...options }
    },

    /** As an owner does it on the web: the app makes no roles. */
    addRole: ({ server, name, permissions }: { server: string; name: string; permissions: number }): void => {
      const community = [...service.world.communities.values()].find((one) => one.name === server)
      if (!community) throw new Error(`No server "${server}"`)
      addRole(service, community, { name, permissions })
      tellMembers(service, community, 'roles')
    },

    /** As an owner does it on the web: the app makes no administrators of groups. */
    makeGroupAdmin: ({ user, group }: ByUser & { group: string }): void => {
      const chat = [...service.world.chats.values()].find((one) => one.name === group)
      if (!chat?.members.has(named(user).user.id)) throw new Error(`"${user}" is in no group "${group}"`)
      chat.admins.add(named(user).user.id)
    },

    /** Does what an app of this user would do by socket, and gives the acknowledgement. */
    act: ({
      user,
      event,
      payload,
    }: ByUser & { event: keyof ClientToServerEvents; payload: unknown }): unknown => {
      const handler = events[event]
      const body = new Fields(payload)
      return handler && answerOf(() => handler({ me: named(user), body, payload, more: [], socket: nobody }))
    },

    /** Sends a user's devices any event with any payload. */
    send: ({ user, event, payload }: ByUser & { event: string; payload?: unknown }): void =>
      service.live.send([userPlace(named(user).user.id)], event, payload),

    /** Every call has rung for as long as it may. */
    expireRings: (): void => {
      for (const call of service.world.calls.values()) {
        const chat = service.world.chats.get(call.chatId)
        if (chat) expireRing(service, chat, call)
      }
    },

    /** The stand-in takes a while to load, and nothing is relayed meanwhile. */
    loadLiveKit: async (): Promise<void> => void (await service.liveKit.load()),

    /** Moves all calls to the relay or to the LiveKit stand-in, those that run too. */
    holdCallsOn: async ({ on }: { on: 'relay' | 'lk' }): Promise<void> => {
      if (on === 'lk') await service.liveKit.load()
      holdCallsOn(service, on)
    },

    /** Ends the user's place in the LiveKit room; without a user the whole server dies. */
    endLiveKit: ({ user }: Partial<ByUser> = {}): void => {
      if (user) service.liveKit.remove(`${named(user).user.id}.`)
      else service.liveKit.close()
    },

    log: ({ name }: { name?: string } = {}): LogEntry[] => service.log.read(name),
  }
}

/** A socket that nobody holds. */
const nobody: SocketHandle = {
  id: 'nobody',
  data: {},
  join: () => undefined,
  leave: () => undefined,
}

/** The same levers for tests in another process: POST /test/<lever> with its record. */
export function testRoutes(control: Control): Router {
  const router = Router()
  const levers = new Map<string, (body: never) => unknown>(Object.entries(control))
  router.post('/:lever', async (request, response) => {
    const lever = levers.get(request.params.lever)
    if (!lever) {
      response.status(404).json({})
      return
    }
    try {
      response.json((await lever((request.body ?? {}) as never)) ?? null)
    } catch (error) {
      const body = error instanceof Refusal ? error.body : { error: String(error) }
      response.status(400).json(body)
    }
  })
  return router
}
