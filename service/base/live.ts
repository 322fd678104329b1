import type { Socket, Server as SocketServer } from 'socket.io'
import type { ServerToClientEvents } from '@/core/protocol'
import type { Faults } from './faults'

type Events = ServerToClientEvents

/** Packets that may wait for a socket before frames are dropped. */
const MOST_WAITING = 60

/** Pictures on their way to one device. */
const MOST_UNANSWERED = 3
const ANSWER_MS = 4000

/** What a device said of the pictures that it takes; kept with its socket. */
export interface Viewer {
  unanswered: number
  /** Whose shared screens it wants. */
  watched: Set<number>
}

// The list of what waits is not in the types.
const backlogOf = (socket: Socket) =>
  (socket.conn as unknown as { writeBuffer?: unknown[] }).writeBuffer?.length ?? 0

/** Reaches the connected devices. */
export class Live {
  constructor(
    private readonly io: SocketServer,
    private readonly faults: Faults,
  ) {}

  /** To all devices of these users; `except` is the id of a socket that is left out. */
  tell<E extends keyof Events>(
    userIds: Iterable<number>,
    event: E,
    payload?: Parameters<Events[E]>[0],
    except?: string,
  ): void {
    this.send([...userIds].map(userPlace), event, payload, except)
  }

  /** To the sockets that opened this channel. */
  tellRoom<E extends keyof Events>(
    channelId: number,
    event: E,
    payload: Parameters<Events[E]>[0],
    except?: string,
  ): void {
    this.send([roomPlace(channelId)], event, payload, except)
  }

  tellSession<E extends keyof Events>(sessionId: number, event: E, payload?: Parameters<Events[E]>[0]): void {
    this.send([sessionPlace(sessionId)], event, payload)
  }

  /** Any event with any payload: for tests. */
  send(places: string[], event: string, payload?: unknown, except?: string): void {
    if (places.length === 0) return
    this.faults.pass(event, () => {
      const target = this.io.to(places).except(except ?? [])
      if (payload === undefined) target.emit(event)
      else target.emit(event, payload)
    })
  }

  /** To these sockets one by one; one that cannot keep up misses what it could only have got late. */
  relay(socketIds: string[], event: string, args: unknown[]): void {
    for (const id of socketIds) {
      const socket = this.io.of('/').sockets.get(id)
      if (!socket || backlogOf(socket) > MOST_WAITING) continue
      this.faults.pass(event, () => socket.emit(event, ...args))
    }
  }

  /** To those who take pictures. One who is behind misses some, and slows nobody else. */
  relayPicture(socketIds: string[], event: string, payload: { senderId: number; screen: 0 | 1 }): void {
    for (const id of socketIds) {
      const socket = this.io.of('/').sockets.get(id)
      const viewer = (socket?.data as { viewer?: Viewer } | undefined)?.viewer
      if (!socket || !viewer || viewer.unanswered >= MOST_UNANSWERED) continue
      if (payload.screen && !viewer.watched.has(payload.senderId)) continue
      viewer.unanswered += 1
      this.faults.pass(event, () =>
        socket.timeout(ANSWER_MS).emit(event, payload, () => {
          viewer.unanswered -= 1
        }),
      )
    }
  }

  isConnected(userId: number): boolean {
    return this.count(userPlace(userId)) > 0
  }

  isSessionConnected(sessionId: number): boolean {
    return this.count(sessionPlace(sessionId)) > 0
  }

  closeSession(sessionId: number): void {
    this.io.in(sessionPlace(sessionId)).disconnectSockets(true)
  }

  closeUser(userId: number): void {
    this.io.in(userPlace(userId)).disconnectSockets(true)
  }

  /** Takes a user's devices out of a channel they may no longer see. */
  leaveRoom(userId: number, channelId: number): void {
    this.io.in(userPlace(userId)).socketsLeave(roomPlace(channelId))
  }

  private count(place: string): number {
    return this.io.of('/').adapter.rooms.get(place)?.size ?? 0
  }
}

export const userPlace = (userId: number) => `user:${userId}`
export const sessionPlace = (sessionId: number) => `session:${sessionId}`
export const roomPlace = (channelId: number) => `room:${channelId}`
