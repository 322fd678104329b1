import { randomUUID } from 'node:crypto'
import type { Server } from 'node:http'
import { WebSocketServer } from 'ws'
import type { LiveKitRoom, LiveKitSeat } from './liveKitSeat'

export const LIVEKIT_PATH = '/livekit'

interface Ticket {
  room: string
  identity: string
}

/** A small stand-in for a LiveKit server: rooms with sound and pictures for the calls of tests. */
export class LiveKit {
  private readonly tickets = new Map<string, Ticket>()
  private readonly rooms = new Map<string, LiveKitRoom>()
  private readonly sockets = new WebSocketServer({ noServer: true })

  listen(server: Server): void {
    server.on('upgrade', (request, socket, head) => {
      const { pathname, searchParams } = new URL(request.url ?? '/', 'http://x')
      if (!pathname.startsWith(`${LIVEKIT_PATH}/`)) return
      const token = searchParams.get('access_token') ?? ''
      const ticket = this.tickets.get(token)
      // The client's newer way is unknown here; it then takes the older one.
      if (pathname !== `${LIVEKIT_PATH}/rtc` || !ticket) {
        socket.end('HTTP/1.1 404 Not Found\r\n\r\n')
        return
      }
      this.sockets.handleUpgrade(request, socket, head, (opened) => {
        const seat = this.load().then(({ LiveKitSeat: Seat }) => {
          const room = this.rooms.get(ticket.room) ?? new Set()
          this.rooms.set(ticket.room, room)
          return new Seat(room, opened, ticket.identity)
        })
        let chain: Promise<unknown> = seat
        opened.on('message', (data: Buffer) => {
          chain = chain.then(async () => (await seat).handle(data)).catch(console.error)
        })
        opened.on('close', () => void seat.then((one) => one.leave()))
      })
    })
  }

  /** It takes a while, and nothing is relayed meanwhile. Most runs need neither WebRTC nor its protocol. */
  load = () => import('./liveKitSeat')

  /** The right to enter a room under a name. */
  ticketFor(ticket: Ticket): string {
    const token = randomUUID()
    this.tickets.set(token, ticket)
    return token
  }

  /** Ends the place of everybody whose name begins so. */
  remove(identity: string): void {
    for (const seat of this.seats()) if (seat.identity.startsWith(identity)) seat.remove()
  }

  /** Cuts everybody off without a word, as a server that dies. */
  close(): void {
    for (const seat of this.seats()) seat.leave()
    for (const socket of this.sockets.clients) socket.terminate()
    this.tickets.clear()
    this.rooms.clear()
  }

  private seats(): LiveKitSeat[] {
    return [...this.rooms.values()].flatMap((room) => [...room])
  }
}
