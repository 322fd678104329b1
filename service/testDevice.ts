import { io, type Socket } from 'socket.io-client'
import type { RunningService } from './startService'

/** A device of a user in a test: asks by REST and socket, and keeps what it hears. */
export class TestDevice {
  readonly token: string
  readonly id: number
  readonly heard: { event: string; payload: unknown }[] = []
  private readonly socket: Socket

  constructor(
    private readonly service: RunningService,
    readonly name: string,
  ) {
    const { token, user } = service.control.signIn({ user: name })
    this.token = token
    this.id = user.id
    this.socket = io(service.url, {
      transports: ['websocket'],
      autoConnect: false,
      reconnection: false,
      auth: { token, deviceId: `device-of-${name}-0000`, away: false },
    })
    this.socket.onAny((event: string, payload: unknown) => this.heard.push({ event, payload }))
  }

  /** Resolves to null once connected, or to the words of the refusal. */
  connect(): Promise<string | null> {
    return new Promise((resolve) => {
      this.socket.once('voice:config', () => resolve(null))
      this.socket.once('connect_error', (error) => resolve(error.message))
      this.socket.connect()
    })
  }

  async rest<T = Record<string, unknown>>(
    route: string,
    body?: unknown,
  ): Promise<{ status: number; body: T }> {
    const [method = 'GET', path = ''] = route.split(' ')
    const response = await fetch(`${this.service.url}/api${path}`, {
      method,
      headers: { authorization: `Bearer ${this.token}`, 'content-type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return { status: response.status, body: (await response.json()) as T }
  }

  emit(event: string, ...payload: unknown[]): void {
    this.socket.emit(event, ...payload)
  }

  ask(event: string, payload: unknown): Promise<Record<string, unknown>> {
    return this.socket.timeout(1000).emitWithAck(event, payload) as Promise<Record<string, unknown>>
  }

  /** Everything sent to this device before now has arrived once this resolves. */
  async settle(): Promise<void> {
    await this.ask('world:can', {})
  }

  payloads(event: string): unknown[] {
    return this.heard.filter((item) => item.event === event).map((item) => item.payload)
  }

  close(): void {
    this.socket.disconnect()
  }
}
