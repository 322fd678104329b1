import { EventEmitter } from 'node:events'
import { IncomingMessage, ServerResponse, type Server as HttpServer } from 'node:http'
import { Socket as NetSocket } from 'node:net'
import type { Server as SocketServer } from 'socket.io'
import { pause } from '@/core/pause'
import { createService } from '../startService'

// The service and its apps in one process, joined by lines that take as long as they like. With the timers of a test
// hours pass in a second, and the same seed always tells the same story.

type Listener = (...args: unknown[]) => void

const DEAD_MS = 45_000
const PING_MS = 25_000

/** What goes over a line is a copy. */
const copy = <T>(value: T): T => (value === undefined ? value : (JSON.parse(JSON.stringify(value)) as T))

/** How the line of one device is. */
export class Line {
  /** Each way takes up to so many ms. */
  slowMs = 20
  /** Nothing connects, and requests fail. */
  isDown = false
  readonly ends = new Set<ClientEnd>()

  way = () => this.slowMs * Math.random()

  goDown(): void {
    this.isDown = true
    for (const end of this.ends) end.lose('transport close')
  }
}

/** One connection. What goes over it comes in its order, or not at all. */
class Wire {
  isOver = false
  private isFrozen = false
  private readonly lastAt = { up: 0, down: 0 }

  constructor(
    private readonly line: Line,
    private readonly onLost: (reason: string) => void,
  ) {}

  carry(way: 'up' | 'down', deliver: () => void): void {
    const now = performance.now()
    const at = Math.max(this.lastAt[way], now + this.line.way())
    this.lastAt[way] = at
    setTimeout(() => {
      if (!this.isOver && !this.isFrozen) deliver()
    }, at - now)
  }

  end(reason: string): void {
    if (this.isOver) return
    this.isOver = true
    this.onLost(reason)
  }

  /** Nobody notices for a while. */
  freeze(): void {
    this.isFrozen = true
    setTimeout(() => this.end('ping timeout'), DEAD_MS)
  }
}

/** The app's end of a connection, in place of socket.io-client. */
class ClientEnd {
  connected = false
  active = true
  readonly io: { engine: EventEmitter & { close: () => void } }
  private readonly ears = new EventEmitter()
  private readonly waiting = new Set<(error: Error) => void>()
  private wire: Wire | null = null
  private retry: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly line: Line,
    private readonly server: SocketsDouble,
    private readonly auth: (answer: (auth: object) => void) => void,
  ) {
    const close = () => this.lose('transport close')
    this.io = { engine: Object.assign(new EventEmitter().setMaxListeners(0), { close }) }
    line.ends.add(this)
    this.open()
  }

  on = (event: string, listener: Listener) => this.ears.on(event, listener)
  off = () => this.ears.removeAllListeners()

  hear(event: string, ...args: unknown[]): void {
    this.io.engine.emit('heartbeat')
    this.ears.emit(event, ...args)
  }

  private open(): void {
    this.active = true
    const wire = new Wire(this.line, (reason) => this.lose(reason))
    this.wire = wire
    if (this.line.isDown) return this.tryLater()
    this.auth((auth) => {
      wire.carry('up', () => {
        const refusal = this.server.admit(wire, this, copy(auth))
        if (refusal === null) return
        wire.carry('down', () => {
          this.active = false
          this.ears.emit('connect_error', new Error(refusal))
        })
      })
    })
  }

  private tryLater(): void {
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.open(), 500 + 2500 * Math.random())
  }

  greet(): void {
    this.connected = true
    this.hear('connect')
  }

  lose(reason: string): void {
    const wasConnected = this.connected
    this.connected = false
    this.wire?.end(reason)
    for (const fail of this.waiting) fail(new Error('socket has been disconnected'))
    this.waiting.clear()
    this.active = !reason.startsWith('io ')
    if (this.active) this.tryLater()
    else clearTimeout(this.retry)
    if (wasConnected) this.ears.emit('disconnect', reason)
  }

  connect(): this {
    if (!this.connected) this.open()
    return this
  }

  disconnect(): this {
    this.lose('io client disconnect')
    return this
  }

  emit(event: string, ...args: unknown[]): void {
    const last = args.at(-1)
    const ack = typeof last === 'function' ? (last as Listener) : null
    const { wire } = this
    const payload = copy(ack ? args.slice(0, -1) : args)
    const answer = (...values: unknown[]) => wire?.carry('down', () => ack?.(...copy(values)))
    wire?.carry('up', () => this.server.receive(wire, event, ack ? [...payload, answer] : payload))
  }

  timeout = (ms: number) => ({
    emit: (event: string, payload: unknown, ack: Listener) => {
      const settle = (...values: unknown[]) => {
        if (!this.waiting.delete(settle)) return
        clearTimeout(timer)
        ack(...values)
      }
      const timer = setTimeout(() => settle(new Error('operation has timed out')), ms)
      this.waiting.add(settle)
      this.emit(event, payload, (...values: unknown[]) => settle(null, ...values))
    },
  })
}

/** The service's end of a connection, as far as the service uses it. */
function serverEnd(id: string, wire: Wire, client: ClientEnd, auth: object) {
  const ears = new EventEmitter()
  const rooms = new Set([id])
  return {
    id,
    data: {},
    handshake: { auth },
    rooms,
    ears,
    /** As the levers of the service take hold of it. */
    conn: {
      writeBuffer: [],
      request: {
        socket: { destroy: () => wire.end('transport close'), pause() {}, cork: () => wire.freeze() },
      },
    },
    join: (places: string | string[]) => [places].flat().forEach((place) => rooms.add(place)),
    leave: (place: string) => rooms.delete(place),
    emit: (event: string, ...args: unknown[]) => {
      const payload = copy(args)
      wire.carry('down', () => client.hear(event, ...payload))
    },
    on: (event: string, listener: Listener) => ears.on(event, listener),
    onAny: (listener: Listener) => ears.on('any', listener),
    disconnect: () => wire.carry('down', () => wire.end('io server disconnect')),
  }
}

type ServerEnd = ReturnType<typeof serverEnd>

/** In place of the service's socket server. */
class SocketsDouble {
  private readonly ends = new Map<Wire, ServerEnd>()
  private doorman: (end: ServerEnd, next: (error?: Error) => void) => void = () => {}
  private onArrival: (end: ServerEnd) => void = () => {}
  private lastId = 0

  use = (doorman: typeof this.doorman) => (this.doorman = doorman)
  on = (_connection: string, onArrival: typeof this.onArrival) => (this.onArrival = onArrival)

  /** The words of the refusal, or null. */
  admit(wire: Wire, client: ClientEnd, auth: object): string | null {
    this.lastId += 1
    const end = serverEnd(`socket-${this.lastId}`, wire, client, auth)
    let refusal: string | null = null
    this.doorman(end, (error) => (refusal = error?.message ?? null))
    if (refusal !== null) return refusal
    this.ends.set(wire, end)
    wire.carry('down', () => client.greet())
    const ping = setInterval(() => wire.carry('down', () => client.hear('ping')), PING_MS)
    const lose = wire.end.bind(wire)
    wire.end = (reason) => {
      if (!this.ends.delete(wire)) return
      clearInterval(ping)
      lose(reason)
      end.ears.emit('disconnect')
    }
    this.onArrival(end)
    return null
  }

  receive(wire: Wire, event: string, args: unknown[]): void {
    this.ends.get(wire)?.ears.emit('any', event, ...args)
  }

  in(place: string) {
    return {
      disconnectSockets: () => this.inPlaces([place]).forEach((end) => end.disconnect()),
      socketsLeave: (left: string) => this.inPlaces([place]).forEach((end) => end.leave(left)),
    }
  }

  private inPlaces = (places: string[], except: string[] = []) =>
    [...this.ends.values()].filter(
      ({ rooms }) => places.some((place) => rooms.has(place)) && !except.some((place) => rooms.has(place)),
    )

  to = (places: string[]) => ({
    except: (except: string | string[]) => ({
      emit: (event: string, ...args: unknown[]) =>
        this.inPlaces(places, [except].flat()).forEach((end) => end.emit(event, ...args)),
    }),
  })
  disconnectSockets = () => this.ends.forEach((end) => end.disconnect())
  of = () => ({
    sockets: new Map([...this.ends.values()].map((end) => [end.id, end])),
    adapter: { rooms: { get: (place: string) => ({ size: this.inPlaces([place]).length }) } },
  })
}

export function testNetwork(seed: Parameters<typeof createService>[2]['seed']) {
  const sockets = new SocketsDouble()
  const { app, service, control } = createService(sockets as unknown as SocketServer, {} as HttpServer, {
    seed,
  })
  const lines = new Map<string, Line>()
  /** By the address that an app knows: "http://sara.test". */
  const lineTo = (address: string) => line(new URL(address).hostname.replace('.test', ''))

  function line(name: string): Line {
    const known = lines.get(name) ?? new Line()
    lines.set(name, known)
    return known
  }

  /** What the service answers to a request. */
  function answerTo(url: string, { method = 'GET', headers = {}, body }: RequestInit) {
    const named = Object.entries(headers as Record<string, string>)
    const request = Object.assign(new IncomingMessage(new NetSocket()), {
      method,
      url,
      headers: Object.fromEntries(named.map(([name, value]) => [name.toLowerCase(), value])),
      body: body ? (JSON.parse(String(body)) as unknown) : undefined,
    })
    const response = new ServerResponse(request)
    return new Promise<{ status: number; text: string }>((resolve) => {
      response.end = (text?: unknown) => {
        resolve({ status: response.statusCode, text: String(text ?? '') })
        return response
      }
      app(request as never, response as never)
    })
  }

  return {
    service,
    control,
    line,
    /** In place of socket.io-client. */
    io: (address: string, { auth }: { auth: ConstructorParameters<typeof ClientEnd>[2] }) =>
      new ClientEnd(lineTo(address), sockets, auth),
    async fetch(address: string, request: RequestInit = {}) {
      const line = lineTo(address)
      const ended = new Promise<never>((_, reject) => {
        request.signal?.addEventListener('abort', () => reject(new Error('aborted')))
      })
      const asking = async () => {
        await pause(line.way())
        if (line.isDown) throw new TypeError('Failed to fetch')
        const { pathname, search } = new URL(address)
        const { status, text } = await answerTo(pathname + search, request)
        await pause(line.way())
        if (line.isDown) throw new TypeError('Failed to fetch')
        const headers = new Headers({ Date: new Date().toUTCString() })
        return { status, ok: status < 300, headers, text: async () => text }
      }
      return Promise.race([asking(), ended])
    },
  }
}
